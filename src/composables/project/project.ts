/** Loads a project, and shows its pictures and its place on the map. */
import { projectDetailNew } from '@/api/room'
import { hasPlace, showPlace } from '@/composables/house/place'
import { useLoad, type LoadOptions } from '@/composables/load'
import { text, useQuery } from '@/composables/query'
import type { Project } from '@/model/project'
import { previewImages } from '@/platform/preview'
import { ShowToast } from '@/platform/dialogs'
import { formatImage } from '@/utils/image'

/** `part` picks what the page needs of the project. */
export function useProject<T>(part: (project: Project) => T, options?: LoadOptions<T>) {
  const { id } = useQuery({ id: text })
  return useLoad(
    () => id && projectDetailNew({ project: id }).then(({ data }) => (data?.id ? part(data) : undefined)),
    options,
  )
}

export const previewPicture = (key?: string) => key && previewImages({ urls: [formatImage(key)] })

export const showProjectPlace = (project: Project, name?: string) =>
  hasPlace(project) ? showPlace(project, { name }) : ShowToast('暂无位置信息')
