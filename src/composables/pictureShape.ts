/** The shapes of single pictures, as width / height: where one has been seen, its next place is right before it comes. */
const shapes = new Map<string, number>()
const USUAL = 4 / 3

export const shapeOf = (key: string): number => shapes.get(key) ?? USUAL

/** For a picture's `load`. */
export function learnShape(key: string, { target }: Event): void {
  const { naturalWidth, naturalHeight } = target as HTMLImageElement
  if (naturalWidth && naturalHeight) shapes.set(key, naturalWidth / naturalHeight)
}
