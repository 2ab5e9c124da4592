/** In bytes. The back end accepts no larger file either. */
export const LARGEST_FILE = 200 * 1024 * 1024
