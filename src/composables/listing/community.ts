import { computed, watch } from 'vue'
import { getProvince } from '@/api/public'
import { roomProjectInfo } from '@/api/room'
import { useLoad } from '@/composables/load'

export const readCities = async () => (await getProvince({ params: { level: 2, status: 1 } })).data

/** Loads the community that the user has chosen in a form. `asksForCode`: in the community's city, agencies must enter
 *  an official code for each home that they offer for sale. */
export function useCommunity(id: () => unknown) {
  const project = useLoad(async () => (id() ? (await roomProjectInfo(String(id()))).data : undefined), {
    everyShow: true,
    failureText: true,
  })
  watch(id, () => project.reload({ clear: true }))
  const { data: cities } = useLoad(readCities)
  const city = computed(() => project.data.value?.SSCQ?.split('-')[1])
  return {
    community: computed(() => project.data.value && { id: project.data.value.id, LPMC: project.data.value.LPMC }),
    asksForCode: computed(() => Boolean(cities.value?.find(({ title }) => title === city.value)?.property_number)),
  }
}
