/** Removes the closing question mark, since every page adds one. */
export const questionText = (content = '') => content.replace(/(?<![?？。])[?？。]+$/, '')
