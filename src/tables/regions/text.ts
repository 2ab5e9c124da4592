/** The chosen region names joined for storing. Levels that a region lacks are left out. */
export const regionText = (names: readonly (string | undefined)[], separator = '-'): string =>
  names.filter(Boolean).join(separator)
