/** Reaching the people of a project. */
import { contactPerson } from '@/composables/chat/contact'
import { houseCard } from '@/model/chatCards'
import type { Project } from '@/model/project'
import type { Person } from '@/model/user'

const questions = {
  opening: '开盘前请通知我',
  activities: '请问这个楼盘目前有什么活动？',
  surroundings: '请问这个楼盘配套有什么特点？',
  facilities: '请问这个楼盘的具体配套情况',
}

export const chatAbout = (project: Project, user?: Partial<Person>) => contactPerson(user, { card: houseCard(project) })

export const askContact = (project: Project, about: keyof typeof questions) =>
  contactPerson(project.user, { card: houseCard(project), question: questions[about] })
