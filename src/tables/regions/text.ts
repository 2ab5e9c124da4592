/** "湖北省-武汉市-江岸区" */
export const regionText = (names: readonly (string | undefined)[], separator = '-'): string =>
  names.filter(Boolean).join(separator)
