import type { Answer, Done, Id, NestedPage, Paged, ResourcePage } from '@/model/answer'
import type { PoolRow, Viewing } from '@/model/customer'
import type { Building, Facility, HouseType, PlotInfo, Project, Question, RecommendedUnit } from '@/model/project'
import type { RoomComment, RoomKind } from '@/model/property'
import type {
  AgentReview,
  Listing,
  ListingAnswer,
  ListingDraft,
  RoomFamily,
  SalesRow,
  ServicePoint,
  Trade,
  ViewingFeedback,
} from '@/model/room'
import type { PastValuation, Valuation } from '@/model/valuation'
import type { Form, Ids, Query } from './arguments'
import { change, create, del, get, post } from './endpoint'
import type { Bag } from './endpoint'

type List<T> = Answer<T[]>
type ById = Ids<'id'>
type Kind = { LRLX?: RoomKind; JYLX?: Trade }
type Like = { type: 'like' | 'unlike' }
type Collect = { type: 'like' | 'unlike' | 'collect' | 'uncollect' }
/** "zhuanfa" shares, "zixun" starts a chat. */
type Action = Collect | { type: 'zhuanfa' | 'zixun' }
/** Which fact is wrong, and what is wrong with it. */
type Correction = { WTD: Id; WT: string }
type Report = { JBLX: Id; reason: string; SCPZ: string; YHMC: string; YHK: string; SFZ: string }

/** The codes of `offerType`, except that offices to let have 8 in place of 6. */
export type CompareKind = 1 | 2 | 3 | 4 | 5 | 7 | 8
type ListArg = Ids<'page'> & Query & { type: string }
type FamilyArg = Ids<'with_id'> & { type: RoomFamily }
type SalesArg = Paged & { with_mechanism?: Id; with_user?: Id; [filter: string]: unknown }
type ListingEdit = ById & { room: Bag; info: Bag; rent: Bag; economic_man?: string[] }
type Entry = { room: Bag; roomType: RoomKind }
type Entered = Answer<Pick<Listing, 'id' | 'uuid'>> & { checkInfo?: { status: Id } }
/** What the short entry form sends. The fields in capitals are named as in the long form. */
type FlatEntry = Partial<Record<'YZSFZ' | 'WYDZ' | 'QTLXR' | 'QTYZ' | 'ZJ' | 'with_building' | 'XXDZ', string>> & {
  name: string
  labels: string
  cover: string
  user_name: string
  user_phone: string
  /** 0 a home, 1 a shop, 2 an office. */
  room_type: 0 | 1 | 2
  /** 0 to let, 1 for sale. */
  trade_type: 0 | 1
  with_project: Id
  with_house_type: Id
  price: Id
  area: Id
}
type Review = AgentReview | null
type NoticeArg = { message: string; path: string; id: Id }
type ClientArg = Paged & Ids<'client_id'>
type ViewingForm = Ids<'client'> & Partial<Omit<Viewing, 'id' | 'client'>>
type ViewingChange = ({ type: 'delete' } & ById) | ({ type: 'update' } & ById & Partial<Viewing>)
type ValuationArg = { with_project?: Id; area?: Id; room_num?: Id; CS?: string }

type PlotArg = ById & { info: PlotInfo; life: PlotInfo }
type BuildingArg = Ids<'project'> & { room: Building; house: HouseType[] }
type BuildingEdit = Ids<'project' | 'building'> & { room: Building; house: HouseType[] }
type HouseTypeArg = Ids<'project' | 'building'> & { house: HouseType[] }
type HouseTypes = Done & { house: HouseType[] }
type FacilityArg = Ids<'project'> & { matching: Facility[] }
type FacilityEdit = Ids<'project'> & { matching: Facility[] }
type ProjectRoomsArg = Paged & Ids<'project_id'> & { house_user_type?: Trade }
type ProjectRooms = List<Listing> & { average_price: number; total: number; total_deal: number }
type ReviewsArg = Paged & Ids<'new_project_id'>
type RoomCorrection = Ids<'project_id'> & Correction & { report_type: 2 }
type QuestionsArg = { new_project_id?: Id; sale_center_id?: Id; project?: Id }

// Listings for everybody
export const getHouseCommonList = get.params<ListArg, ResourcePage<Listing>>('/room/{type}?page={page}')
export const SecondRoomDetail = get.path<ById, ListingAnswer>('/room/ershoufang/{id}?LRLX=ershoufang&from_page=1')
export const SecondBusinessDetail = get.path<ById, ListingAnswer>('/room/ershoufang/{id}?LRLX=shangban&from_page=1')
export const getroomErshoufang = get.path<ById, Answer<Listing>>('/room/ershoufang/{id}')
export const getRoomList = get.object<Paged & Kind & { project?: Id }, List<Listing>>('/room/ershoufang')
export const RoomListRandom = get.object<Paged & Kind, List<Listing>>('/room/ershoufang/random')
export const secondRoomOperate = change.path<ById & Action, Done>('/room/ershoufang/{id}/{type}')
export const roomWatchList = get.object<Paged & Ids<'with_room'>, ResourcePage<ViewingFeedback>>(
  '/room/room/watch/list',
)
export const roomCollectList = get.object<{ room_type?: CompareKind }, List<SalesRow>>('/room/sales/center/collect')
export const roomSalesCenterlist = get.object<SalesArg, ResourcePage<SalesRow>>('/room/sales/center')
export const findHouseList = get.object<SalesArg, ResourcePage<SalesRow>>('/room/sales/center')
export const houseService = get.params<Query, List<ServicePoint>>('/room/mechanism')
export const getInfoNotice = post.body<NoticeArg, Done>('/notify/subscribe')

// Comments and reports
export const houseCommentList = get.path<ById, List<RoomComment>>('/room/{id}/comment')
export const houseComment = create.body<ById & { comment: string }, Done>('/room/{id}/comment')
// These four take the comment's id.
export const ershoufangLike = post.body<ById, Done>('/room/ershoufang/{id}/like')
export const ershoufangUnLike = post.body<ById, Done>('/room/ershoufang/{id}/unlike')
/** Pins a comment; `release: 1` unpins it. */
export const TopComment = post.path<Ids<'comment_id'> & { release?: 1 }, Done>(
  'room/ershoufang/{comment_id}/topcomment?release={release}',
)
export const deleteComment = post.path<Ids<'comment_id'>, Done>('room/ershoufang/{comment_id}/delete')
export const roomReport = create.body<ById & (Report | Correction), Done>('/room/ershoufang/{id}/report')

// Entry, edit and drafts
export const uploadRoomErshoufang = create.body<Entry, Entered>(
  (arg) => `/room/ershoufang?LRLX=${arg?.roomType === '住宅' ? 'ershoufang' : 'shangban'}`,
)
export const SecondRoomEdit = post.body<ListingEdit, Done>('/room/ershoufang/{id}?LRLX=ershoufang')
export const SecondBusinessEdit = post.body<ListingEdit, Done>('/room/ershoufang/{id}?LRLX=shangban')
export const deleteRoom = del.body<ById, Done>('/room/ershoufang/{id}?LRLX=ershoufang')
export const deleteShangban = del.body<ById, Done>('/room/ershoufang/{id}?LRLX=shangban')
export const enterHouseFront = get.params<Query, Answer<{ label: string[] }>>('/room/create')
export const enterHouse = create.body<FlatEntry, Done>('/room/enter')
export const commonSaveHouse = post.body<{ data: Bag }, Done>('/common/save/house')
export const commonEditHouse = post.body<{ data: Bag; key: string }, Done>('/common/edit/house')
export const commonGetHouseList = get.object<void, List<ListingDraft | null>>('/common/get/house/list')
export const commonGetHouse = get.object<{ key: string }, Answer<ListingDraft>>('/common/get/house')
export const commonDelHouse = post.body<{ key: string }, Done>('/common/del/house')

// The agency's listing pools
export const adminAllHouse = get.params<Query, ResourcePage<PoolRow>>('/room/sales/center/mechanism')
export const adminMyHouse = get.params<Query, ResourcePage<PoolRow>>('/room/sales/center/my')

// Viewings
export const uploadClientWatch = create.body<ViewingForm, List<Id>>('/mechanism/client/{client}/watch')
export const lookRecordList = get.object<ClientArg, ResourcePage<Viewing>>('/mechanism/client/look/record')
export const getClientWatchDetail = get.object<ById, Answer<Viewing>>('/mechanism/client/watch/detail')
export const clientWatchOperate = post.body<ViewingChange, Done>('/mechanism/client/watch/update')

// Valuation and agent reviews
export const roomValuation = get.object<ValuationArg, Answer<Valuation>>('/room/room/valuation')
export const roomValuationList = get.object<Paged, NestedPage<PastValuation>>('/room/room/valuation/list')
export const commentDetail = get.object<Ids<'sales_center_comment_id'>, Answer<Review>>('/room/room/comment/detail')
export const commentCreate = post.body<AgentReview, Done>('/room/room/comment/create')

// New-home projects
export const newProjectList = get.params<Ids<'page'> & Query, ResourcePage<Project>>('/room/new/project?page={page}')
export const projectDetailNew = get.path<Ids<'project'>, Answer<Project>>(
  '/room/sales/center/new?new_project_id={project}',
)
export const getNewRecommend = get.object<ById, Answer<RecommendedUnit>>('/room/sales/center/new/recommend')
export const projectRandomNew = get.path<Ids<'page'>, List<Project>>('/room/new/project/random?page={page}')
export const projectSalesLike = change.path<ById & Like, Done>('/room/new/project/consultant/{id}/{type}')
export const projectNewOperate = change.path<ById & Collect, Done>('/room/new/project/{id}/{type}')
export const newProjectCommentList = get.object<ReviewsArg, ResourcePage<RoomComment>>('/room/room/new/project/comment')
export const newProjectComment = create.body<ById & { comment: string }, Done>('/room/room/new/comment')
export const newProjectLike = post.body<ById, Done>('/room/room/comment/{id}/like')
export const newProjectUnLike = post.body<ById, Done>('/room/room/comment/{id}/unlike')
export const questionList = get.object<QuestionsArg, List<Question>>('/room/room/question/list')
export const questionDetail = get.object<Ids<'question_id'>, Answer<Question>>('/room/room/question/detail')
export const questionCreate = create.body<Ids<'sale_center_id'> & { content: string }, Done>(
  '/room/room/question/create',
)
export const questionReply = create.body<Ids<'question_id'> & { content: string }, Done>('/room/room/question/reply')
export const projectReport = create.body<ById & Correction, Done>('/room/new/project/{id}/report')
export const roomProjectReport = create.body<RoomCorrection, Done>('/room/room/project/report')

// Communities, and the forms that enter them
export const hotSale = get.params<Query, List<Project>>('/room/project')
export const searchProject = get.path<{ q?: string }, List<Project>>('/room/project?q={q}')
export const roomProjectList = get.object<Paged & Bag, List<Project>>('/room/project')
export const projectDetails = get.path<ById, Answer<Project>>('/room/project/{id}')
export const secondHouseDetail = get.path<ById, Answer<Project>>('/room/project/{id}')
export const roomProjectInfo = get.path<Id, Answer<Project>>('/room/project/{value}')
export const roomProjectRoomList = get.object<ProjectRoomsArg, ProjectRooms>('/room/project/room/list')
// A project has one record of plot data: a second call changes it.
export const secondHouseInfoAdd = post.body<PlotArg, Done>('/room/project/{id}/info')
export const secondHouseInfoEdit = post.body<PlotArg, Done>('/room/project/{id}/info/{info.id}')
export const buildingType = create.body<BuildingArg, Done>('/room/project/{project}/building')
export const buildingEdit = post.body<BuildingEdit, Done>('/room/project/{project}/building/{building}')
// The answer lists all house types, the new one last.
export const buildingHouseTypeAdd = create.body<HouseTypeArg, HouseTypes>(
  '/room/project/{project}/house_type/{building}',
)
export const completeType = create.body<FacilityArg, Done>('/room/project/{project}/matching')
export const completeTypeEdit = post.body<FacilityEdit, Done>('/room/project/{project}/matching/update')

// Part of the interface, called by no page
export const houseList = get.params<Query, ResourcePage<Project>>('/room/new/project/list')
export const houseDetails = get.params<Query, Answer<Listing>>('/qv/housedetails')
export const roomDetail = get.path<Ids<'room_id'>, Answer<Listing>>('/qv/roomdetails?room_id={room_id}')
export const roomErshoufangList = get.path<{ type?: RoomFamily }, ResourcePage<Listing>>((arg) =>
  arg?.type ? '/room/ershoufang/{type}' : '/room/ershoufang',
)
export const SecondRoomList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang?LRLX=ershoufang')
export const SecondBusinessList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang?LRLX=shangban')
export const shangbanList = get.params<Query, ResourcePage<Listing>>('/room/ershoufang?LRLX=shangban')
export const roomDetail2 = get.path<Ids<'room'>, Answer<Listing>>('/room/{room}/detail')
export const privatelyOwnedList = get.path<FamilyArg, ResourcePage<Listing>>(
  '/room/{type}/list?with_mechanism={with_id}',
)
export const houseCommentReply = create.body<Form<'id' | 'commentId'>, Done>('/room/{id}/reply/{commentId}')
export const SecondRoomAdd = create.body<Bag, Entered>('/room/ershoufang?LRLX=ershoufang')
export const SecondBusinessAdd = create.body<Bag, Entered>('/room/ershoufang?LRLX=shangban')
export const newHouseList = get.params<Query, ResourcePage<Project>>('/room/new/project/list')
export const getSecondProject = get.params<Query, List<Project>>('/room/project')
export const secondHouseBasicAdd = create.body<Bag, Answer<{ id: Id }>>('/room/project')
export const resellHouseList = get.params<Query, List<Listing>>('/qv/resellhouse')
export const hireHouseList = get.params<Query, List<Listing>>('/qv/hire')
export const editHouse = post.body<Bag, Done>('/qv/editroom')
export const replenishHouse = post.body<Bag, Done>('/qv/addeditdetailed')
export const houseSale = get.params<Query, List<Listing>>('/qv/propertyrecommend')
export const highQuality = get.params<Query, List<Listing>>('/qv/preferredproperty')
