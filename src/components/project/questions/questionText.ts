/** Without the asker's own closing mark: every page puts a question mark. */
export const questionText = (content = '') => content.replace(/(?<![?？。])[?？。]+$/, '')
