/** In bytes. The back end uses it, too. */
export const LARGEST_FILE = 200 * 1024 * 1024
