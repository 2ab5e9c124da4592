/** Choices that are stored as they read, from their labels with a blank between them. */
export const labels = (text: string) => text.split(' ').map((name) => ({ name, value: name }))
