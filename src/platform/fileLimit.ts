/** In bytes; the back end takes no larger one either. */
export const LARGEST_FILE = 200 * 1024 * 1024
