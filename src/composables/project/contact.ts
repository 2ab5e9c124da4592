/** Reaching the people of a project. */
import { getPhoneUserInfo } from '@/api/lookup'
import { contactPerson } from '@/composables/chat/contact'
import { accepted, pending } from '@/composables/pending'
import { houseCard } from '@/model/chatCards'
import type { Consultant, Project } from '@/model/room'
import type { Person } from '@/model/user'
import { ShowToast, Viflogin } from '@/utils/common'

const questions = {
  opening: '开盘前请通知我',
  activities: '请问这个楼盘目前有什么活动？',
  surroundings: '请问这个楼盘配套有什么特点？',
  facilities: '请问这个楼盘的具体配套情况',
}

export const chatAbout = (project: Project, user?: Partial<Person>) => contactPerson(user, { card: houseCard(project) })

export const askContact = (project: Project, about: keyof typeof questions) =>
  contactPerson(project.user, { card: houseCard(project), question: questions[about] })

/** A consultant is known by the mobile number only, and may have no account. */
export async function withAccount({ SJ: phone }: Consultant, reach: (user: Partial<Person>) => unknown) {
  if (!Viflogin()) return
  await pending('find consultant', () =>
    accepted(async () => {
      const user = phone ? (await getPhoneUserInfo({ phone })).data : undefined
      return user?.id ? reach(user) : ShowToast('该用户未在APP注册')
    }),
  )
}
