/** Width / height of the pictures seen so far. The next time, the layout leaves the right space for them before they
 *  load. */
const shapes = new Map<string, number>()
const USUAL = 4 / 3

export const shapeOf = (key: string): number => shapes.get(key) ?? USUAL

export function learnShape(key: string, { target }: Event): void {
  const { naturalWidth, naturalHeight } = target as HTMLImageElement
  if (naturalWidth && naturalHeight) shapes.set(key, naturalWidth / naturalHeight)
}
