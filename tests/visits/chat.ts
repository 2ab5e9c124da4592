import { people, type User } from '../../server/data/people'
import type { Visit } from '../visit'

const [, agent, head] = people as [User, User, User]

export default [
  { path: 'pages/chat/chat', query: { rid: agent.u_number } },
  { path: 'pages/chat/chat', query: { rid: head.u_number }, as: 'agent' },
  { path: 'pages/redact/article/viewVideo', query: { src: '/oss/seed/clip-home.mp4' } },
  { path: 'pages/IM/contacts/contacts', storage: { contactsPermission: 'authorized' } },
] satisfies Visit[]
