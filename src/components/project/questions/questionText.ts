/** Without the asker's own question mark: every page puts one. */
export const questionText = (content = '') => content.replace(/[?？]+$/, '')
