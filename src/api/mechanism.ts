/*
 * Declares the requests that manage an agency: registering and editing it, its logoff, the roles
 * of its people, invitations, and notes on customers. The argument types are put together from
 * small shared parts such as `ByUuid`, whose `uuid` also fills `{uuid}` in the addresses.
 */
import type { AgencyForm } from '@/model/agency'
import type { Answer, Done, Flag, Id } from '@/model/answer'
import type { Agency, MemberRole, Person } from '@/model/user'
import type { ByUuid, Form, Ids, Query } from './arguments'
import { change, create, get, post } from './endpoint'

type RoleArg = ByUuid & { user_id: Id; role: MemberRole }
/**
 * The spelling 'cancle' becomes part of the address: in `mechanismLogoffSure` it replaces `{type}`
 * and gives a path ending in '/logoff/cancle'.
 */
type SettleArg = ByUuid & { type: 'confirm' | 'cancle' }
type FollowUpArg = Ids<'client'> & { type: string; content: string }

// The agency itself
/** Returns the new agency's id. */
export const mechanismRegister = create.body<AgencyForm, Answer<Id>>('/mechanism/register')
/**
 * Takes the same form as the registration plus the uuid, so the fields the form requires are
 * required again, even if one value changed. `is_pay` may be absent from the answer.
 */
export const mechanismInfoEdit = create.body<AgencyForm & ByUuid, Done & { is_pay?: Flag }>('/mechanism/{uuid}/update')
export const mechanismLogoff = post.body<ByUuid & { code: string }, Done>('/mechanism/{uuid}/logoff')
export const mechanismLogoffSure = post.body<SettleArg, Done>('/mechanism/{uuid}/logoff/{type}')
export const mechanismPermissionSetting = post.body<RoleArg, Done>('/mechanism/set/admin')

// Invitations
/** `invite` is the invitation as JSON text. */
export const mechanismInviteInfo = get.params<{ invite: string }, Answer<{ invite: string }>>(
  '/mechanism/{invite}/invite/info',
)
export const mechanisminvite = change.params<ByUuid, Done>('mechanism/confirm/invite?uuid={uuid}')
/**
 * The people found are in `users`, next to the fields of `Done`.
 */
export const searchMember = get.params<{ phone: string }, Done & { users: Person[] }>('/mch/searchpeople?phone={phone}')
export const roomInvite = create.body<Ids<'roomId'>, Answer<{ invite: string }>>('/mechanism/{roomId}/cooperate/invite')

// Notes on a customer, sent in the path and in the body.
export const writeFollow = create.body<FollowUpArg, Done>(
  '/mechanism/client/{client}/follow?type={type}&content={content}',
)

// Part of the interface, called by no page
export const myMechanism = get.params<Query, Answer<Agency[]>>('/mch/mechanismlist')
export const writeVideotape = create.body<Form<'client' | 'type' | 'address' | 'start_at'>, Done>(
  'mechanism/client/{client}/watch?type={type}&address={address}&start_at={start_at}',
)
