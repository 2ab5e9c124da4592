/** Makes options from labels that are separated by blanks. Each label is also the value. */
export const labels = (text: string) => text.split(' ').map((name) => ({ name, value: name }))
