import IconBuildings from '~icons/tabler/buildings'
import IconBus from '~icons/tabler/bus'
import IconHealth from '~icons/tabler/first-aid-kit'
import IconSchool from '~icons/tabler/school'
import IconShop from '~icons/tabler/shopping-cart'

export const facilityKinds = [
  { title: '交通', icon: IconBus, subject: '交通便利' },
  { title: '教育', icon: IconSchool, subject: '教育资源' },
  { title: '医疗', icon: IconHealth, subject: '医疗设施' },
  { title: '生活', icon: IconShop, subject: '生活服务' },
  { title: '项目', icon: IconBuildings, subject: '周边项目' },
]

export type FacilityKind = (typeof facilityKinds)[number]
