/** The chosen names as one stored text. A city without districts, or a province without cities, ends it early. */
export const regionText = (names: readonly (string | undefined)[], separator = '-'): string =>
  names.filter(Boolean).join(separator)
