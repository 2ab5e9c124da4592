/** Choices that are stored by their labels. The labels are separated by blanks. */
export const labels = (text: string) => text.split(' ').map((name) => ({ name, value: name }))
