import { computed, reactive, ref, watch } from 'vue'
import { reportUploads } from '@/composables/pageUploads'
import { fileName } from '@/utils/fileKind'
import { formatImage } from '@/utils/image'

export interface UploadTile {
  /** Needed because two files may have the same name. */
  id: number
  name: string
  /** The address of the file: a local one until it is stored. */
  url: string
  /** The key or address that the record keeps. Only stored files have one. */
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
  /** Stores one file and returns what the record keeps of it. */
  send(file: NewFile): Promise<string>
  /** Called with all stored files after each upload and removal, not only after the last: the phone may close the app
   *  in between. */
  write(stored: string[]): void
  pending(running: boolean): void
  together?: boolean
}

let ids = 0

/** The files of a form field, from choosing to storing. */
export function useUploads({ given, send, write, pending, together = false }: Options) {
  const tiles = ref<UploadTile[]>(
    given.map((stored) => ({
      id: ++ids,
      name: fileName(stored),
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

  async function retry(tile: UploadTile): Promise<void> {
    tile.status = 'uploading'
    await upload(tile)
  }

  return { tiles, running, add, remove, retry }
}
