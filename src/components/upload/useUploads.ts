import { computed, reactive, ref, watch } from 'vue'
import { reportUploads } from '@/composables/keptInput'
import { formatImage } from '@/utils/image'

export interface UploadTile {
  /** Two files of one name are two tiles. */
  id: number
  name: string
  /** Where it can be seen: the local file until it is stored. */
  url: string
  /** What the record keeps; only stored files have it. */
  stored?: string
  status: 'uploading' | 'success' | 'failed'
}

export interface NewFile {
  name: string
  /** A local path. */
  path: string
}

interface Options {
  /** Keys or whole addresses of files that are stored already. */
  given: readonly string[]
  /** Stores one file and answers what the record keeps of it. */
  send(file: NewFile): Promise<string>
  /** Hears the list of stored files after each upload and removal: the phone may drop the app before the last one. */
  write(stored: string[]): void
  pending(running: boolean): void
  /** Sends the files of a choice at once. */
  together?: boolean
}

let ids = 0

/** Files that a widget holds, from the choice to the stored key. Only what is stored leaves it. */
export function useUploads({ given, send, write, pending, together = false }: Options) {
  const tiles = ref<UploadTile[]>(
    given.map((stored) => ({
      id: ++ids,
      name: stored.split('/').at(-1)!,
      url: formatImage(stored),
      stored,
      status: 'success',
    })),
  )
  const running = computed(() => tiles.value.some(({ status }) => status === 'uploading'))
  watch(running, (now) => pending(now), { flush: 'sync' })
  reportUploads(() => tiles.value)

  const report = () => write(tiles.value.flatMap(({ stored }) => stored ?? []))

  async function upload(tile: UploadTile): Promise<void> {
    if (!tiles.value.includes(tile)) return // removed while it waited
    try {
      const stored = await send({ name: tile.name, path: tile.url })
      Object.assign(tile, { stored, url: formatImage(stored), status: 'success' })
    } catch {
      tile.status = 'failed'
    }
    report()
  }

  async function add(files: NewFile[]): Promise<void> {
    const chosen = files.map(({ name, path }) =>
      reactive<UploadTile>({ id: ++ids, name, url: path, status: 'uploading' }),
    )
    tiles.value.push(...chosen)
    if (together) await Promise.all(chosen.map(upload))
    else for (const tile of chosen) await upload(tile)
  }

  function remove(id: number): void {
    tiles.value = tiles.value.filter((tile) => tile.id !== id)
    report()
  }

  /** Sends a failed file again. */
  async function retry(tile: UploadTile): Promise<void> {
    tile.status = 'uploading'
    await upload(tile)
  }

  return { tiles, running, add, remove, retry }
}
