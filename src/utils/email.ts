export const isEmail = (text: unknown): boolean => /^[\w.+-]+@[\w-]+(\.[\w-]+)+$/.test(String(text))
