import type { Answer, Done, Flag, Id, NestedPage, Paged, ResourcePage } from '@/model/answer'
import {
  DealType,
  leadStatus,
  type ClientCooperation,
  type Contract,
  type Customer,
  type Deal,
  type Finance,
  type LeadGroup,
  type Performance,
  type PoolRow,
  type RoomCooperation,
} from '@/model/customer'
import type { Project } from '@/model/project'
import type {
  CommentSettings,
  Listing,
  ListingAnswer,
  ListingStatus,
  RoomFamily,
  SalesRow,
  VisitedRoom,
} from '@/model/room'
import type { AgencyMember, Person } from '@/model/user'
import type { Form, Ids, Query } from './arguments'
import { change, create, del, get, post } from './endpoint'
import type { Bag } from './endpoint'

type List<T> = Answer<T[]>
type ById = Ids<'id'>
type Invite = { invite: string }
type Confirm = Invite & { client_id?: Id }
type ConfirmRoom = { uuid: string; invite?: string; room_id?: Id; room?: Id }
type Invited = Answer<Invite>
/** `ZZYY`: the reason for ending a cooperation. */
type End = Invite & { ZZYY: string }
type EndClient = End & { client_id?: Id; room_id?: Id }
type EndRoom = EndClient & { room_id?: Id }
/** `HTBH`: the contract's number. `HTJE`: its sum in 元. `CJYJ`: the commission, for a sale in 万元, for a rental in 元.
 *  `CJRQ`: the date. */
type InviteDeal = Invite & Ids<'room_id'> & { client_id?: Id } & Record<'HTBH' | 'HTJE' | 'CJYJ' | 'CJRQ', string>

type RoomArg = { ershoufang: string; from_page?: Id | null; LRLX?: RoomFamily }
type ProjectArg = { new_project_id?: Id; sale_center_id?: Id }
type StatusArg = ById & { room_status: ListingStatus }
/** `with_user`: the agent whose request to publish the listing, or to take it over, is approved or rejected. If the
 *  listing now has another agent's request, the server refuses the call. */
type ReviewArg = ById & Pick<SalesRow, 'with_user'>
type Reviewed = Answer<Pick<SalesRow, 'status'>>
type FollowArg = ById & { info: string; type: RoomFamily }
type DealArg = Deal & { type: 'CS' | 'CZ' | 1 | 2; ershoufang: string }
/** `manage_type` 1: the agent opened the listing; 2: a follow-up was written. */
type RoomRecord = Ids<'sales_center_id'> & { manage_type: 1 | 2 }
/** `manage_type` 1: a follow-up was written; 3: the customer was opened; 4: edited; 5: created. */
type ClientRecord = Ids<'machanism_client_id'> & { manage_type: 1 | 3 | 4 | 5 }
type NewCustomer = Omit<Customer, 'id'>
type ClientAnswer = Answer<Customer> & { manage_user?: Partial<AgencyMember>; last_time?: { created_at: string } }
type LeadsArg = Paged & { room_type?: Id | null; search?: Id | null; user_id?: Id }
type InviteRoom = Ids<'room'> & { model: RoomFamily; client: Id[]; ZLYJ: string; type?: 0 | 1 }
type InviteClient = Ids<'client'> & { room: { room_id: Id; model: RoomFamily }[]; ZLYJ: string; type?: 0 | 1 }
type MatchArg = Form<'clientId' | 'roomId'> & { roomType: RoomFamily }

type Period = Paged & {
  start_time?: string | null
  end_time?: string | null
  month?: Id | null
  type_flag?: DealType | null
}
type ContractsArg = Period & { status?: Id | null; room_name?: string | null }
type PerformanceArg = Period & { status?: Id | null; with_user?: Id | null }
type FinanceArg = Period & { with_user?: Id | null }
export type Policy = { title: string; detail: string; link?: string; cover?: string; file?: string; with_mechanism: Id }
type RewardArg = { group: 'NEW_HOUSE_REWARD' | 'SECOND_HOUSE_REWARD'; reward_type_id: Id }
type ReviewsArg = Paged & { status?: Id | null; with_user?: Id | null }

// Listings of the workbench
export const ershoufangRoom = get.object<RoomArg, ListingAnswer>('/room/ershoufang/{ershoufang}')
export const newRoomList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang')
export const newMyRoomErshoufangList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang/my/list')
export const newRoomFortyEightList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang/48hour/list')
export const roomHistoryList = get.object<Paged, List<VisitedRoom>>('/room/history/view')
export const roomSalesCenterCollect = get.object<Paged, List<SalesRow>>('/room/sales/center/collect')
export const roomSalesCenterNew = get.object<ProjectArg, Answer<Project>>('/room/sales/center/new')
export const updateStatusByStatus = post.body<StatusArg, Done>('/room/sales/center/updateStatusByStatus')
export const updateHouseRecording = post.body<RoomRecord, Done>('/room/manage/house/recording')
export const newRoomFollow = create.body<FollowArg, Done>('/room/{id}/follow?type={type}')
export const claimErshoufang = create.body<ById, Done>('/mechanism/claim/ershoufang/{id}')
export const claimShangban = create.body<ById, Done>('/mechanism/claim/shangban/{id}')
export const dealRoom = create.body<DealArg, Done>('/room/{type}/{ershoufang}/deal')
export const roomForbiddenListWords = get.object<Ids<'with_center'>, Answer<CommentSettings>>(
  '/room/forbidden/list/words',
)
export const roomForbiddenCreate = post.body<CommentSettings, Done>('/room/forbidden/create')

// Review of listings
export const salesCenterUpdateStatus = post.body<ReviewArg & { status: ListingStatus }, Reviewed>(
  '/room/sales/center/update/status',
)
export const salesCenterStatusNoPass = post.body<ReviewArg & { reason: string }, Done>(
  '/room/sales/center/statusNoPass',
)
/** Called by no page. Pages use `examineMechanismApi.salesCenterMechanismList`. */
export const salesCenterMechanismList = get.object<Paged & Bag, List<SalesRow>>('/sales/center/mechanism')
export const examineMechanismApi = {
  // The listings that the agency has to review.
  salesCenterMechanismList: get.object<ReviewsArg, List<SalesRow>>('/room/sales/center/audit'),
  // The user's own listings.
  salesCenterMyList: get.object<ReviewsArg, List<SalesRow>>('/room/sales/center/my'),
  // Whether the agency has listings to review.
  salesCenterMechanism: get.path<void, Flag>('/room/sales/center/approval'),
}

// Customers
// Here `id` is the agency's.
export const clientList = get.params<ById & Query, List<Customer>>('/mechanism/client/{id}/list')
export const uploadClient = create.body<NewCustomer, Answer<Customer>>('/mechanism/client/enter')
export const updataClient = post.body<Customer, Done>('/mechanism/client/{id}')
export const deleteClient = del.body<ById, Done>('/mechanism/client/{id}')
export const claimClient = create.body<ById, Done>('/mechanism/claim/client/{id}')
export const updateClientRecording = post.body<ClientRecord, Done>('/room/manage/client/recording')
export const clientActionList = get.object<LeadsArg, List<LeadGroup>>('/room/action/of/list')
export const userContactLimit = get.object<Ids<'contact_uid'>, Answer<Flag>>('room/user/contact/limit')
export const updataClientStatus = post.body<ById & { status: typeof leadStatus.contacted }, Done>(
  '/room/my/client/update/status',
)
export const projectList = get.params<Query, List<Project>>('/room/project')

// Cooperation on a listing
export const roomCooperateList = get.params<Query, List<RoomCooperation>>('/mechanism/cooperate/invite')
export const roomInviteCooperate = create.body<InviteRoom, Invited>('/mechanism/{room}/cooperate/invite?model={model}')
export const inviteConfirm = post.body<Confirm, Done>('/mechanism/cooperate/invite/{invite}/confirm')
export const roomConfirmCooperate = post.body<Invite, Done>('/mechanism/cooperate/invite/{invite}/confirm')
export const inviteEnd = post.body<EndClient, Done>('/mechanism/cooperate/invite/{invite}/end?client_id={client_id}')
export const inviteRoomEnd = post.body<EndRoom, Done>('/mechanism/cooperate/invite/{invite}/end?room_id={room_id}')
export const inviteDeal = create.body<InviteDeal, Done>('/mechanism/cooperate/invite/{invite}/deal')

// Cooperation on a customer
export const clientCooperateList = get.params<Query, List<ClientCooperation>>('/mechanism/client/cooperate/invite')
export const clientInviteCooperate = create.body<InviteClient, Invited>('/mechanism/client/{client}/cooperate/invite')
export const clientConfirmCooperate = post.body<ConfirmRoom, Done>('/mechanism/client/cooperate/invite/{uuid}/confirm')
export const cooperateInviteConfirm = post.body<Invite, Done>('/mechanism/client/cooperate/invite/{invite}/confirm')
export const stopClientCooperate = post.body<EndRoom, Done>(
  '/mechanism/client/cooperate/invite/{invite}/end?room_id={room_id}',
)
export const inviteClientDeal = create.body<InviteDeal, Done>('/mechanism/client/cooperate/invite/{invite}/deal')

// Contracts, performance, finance, policies, rewards
export const contractList = get.object<ContractsArg, List<Contract>>('/room/my/contract/list')
export const contractDetail = get.object<Ids<'contract_id'>, Answer<Contract>>('/room/my/contract/detail')
export const contractUpdate = post.body<Contract & Ids<'contract_id'>, Done>('/room/my/contract/update')
export const managementList = get.object<PerformanceArg, NestedPage<Performance>>('/room/performance/management')
export const getManagement = get.object<FinanceArg, Answer<Finance>>('/room/finance/management')
export const uploadPolicy = create.body<Policy, Done>('/mechanism/policy')
export const rewardGroup = get.object<RewardArg, Answer<{ commodity: Id }>>('/order/reward/group')

// Part of the interface, called by no page
export const cooperateRoom = get.params<Query, List<PoolRow>>('/mechanism/cooperate/room')
// `suffix` follows `type` without a slash.
export const roomList = get.path<{ type: RoomFamily; suffix: string }, ResourcePage<Listing>>('/room/{type}{suffix}')
export const shangbanRoom = get.path<Ids<'shangban'>, ListingAnswer>('/room/shangban/{shangban}')
export const newRoomShangbanInfo = get.path<ById, ListingAnswer>('/room/shangban/{id}')
export const getRoomInfo = get.path<ById & { type: RoomFamily }, ListingAnswer>('/room/{type}/{id}')
export const newRoomErshoufangList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang')
export const newRoomShangBanList = get.params<Query, ResourcePage<Listing>>('/room/shangban')
export const newRoomProjectList = get.params<Query, ResourcePage<Project>>('/room/new/project')
export const newMyShangbanList = get.params<Query, ResourcePage<Listing>>('/room/shangban/list/my')
export const newRoomFortyEightShangBanList = get.params<Query, ResourcePage<Listing>>('/room/shangban/list/48hour')
export const newRoomCooperateList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang/list/cooperate')
export const newShangbanCooperateList = get.params<Query, ResourcePage<Listing>>('/room/shangban/list/cooperate')
export const ershoufangAllRoom = get.object<Paged & Bag, ResourcePage<SalesRow>>('/room/sales/center')
export const ershoufangUp = change.path<Ids<'ershoufang'>, Done>('/room/ershoufang/{ershoufang}/up')
export const ershoufangDown = change.path<Ids<'ershoufang'>, Done>('/room/ershoufang/{ershoufang}/down')
export const examine = change.path<Ids<'ershoufang'>, Done>('/room/ershoufang/{ershoufang}/confirm')
export const clientInfo = get.path<ById, ClientAnswer>('/mechanism/client/{id}')
export const updateClaimClient = post.body<ById, Done>('/mechanism/claim/client/{id}')
export const mateClientroom = post.body<MatchArg, Done>(
  '/mechanism/client/{clientId}/match/room/{roomId}?type={roomType}',
)
export const getUserInfo = get.params<Query, Answer<Person>>('/user/qualitydetails')
export const newroomCooperate = get.params<Query, List<RoomCooperation>>('/mechanism/cooperate/invite')
export const clientCooperateInviteList = get.params<Query, List<ClientCooperation>>('/mechanism/my/cooperate/list')
export const clientCooperateInvite = create.body<Form<'id'>, Invited>('/mechanism/client/{id}/cooperate/invite')
export const updataContractStatus = post.body<Form<'id'>, Done>('/room/contract/{id}')
export const policyList = get.params<Query, List<Policy>>('/mechanism/policy')
