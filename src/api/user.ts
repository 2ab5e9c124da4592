import type { Answer, BareList, Done, Flag, Id, NestedPage, Paged } from '@/model/answer'
import type { CircleArticle, circleRole, CircleLabel, CircleMember, CircleTheme } from '@/model/circle'
import type { Customer, CustomerDetail, CustomerKeeper } from '@/model/customer'
import type { FeedItem } from '@/model/feed'
import type {
  BookEntry,
  Contact,
  FoundUser,
  FriendRequest,
  GroupChat,
  Message,
  InboxKind,
  Notice,
  ActivityKind,
} from '@/model/message'
import type {
  LegacyCard,
  LegacyCircle,
  LegacyCirclePage,
  LegacyClock,
  LegacyColumn,
  LegacyComment,
  LegacyPost,
  LegacyPostDraft,
  LegacySettings,
} from '@/model/legacyCircle'
import type { HouseType, Project } from '@/model/project'
import type {
  Agency,
  AgencyMember,
  Feedback,
  FeedbackEntry,
  MemberRole,
  Membership,
  OtherAccount,
  Person,
  PhoneId,
  Profile,
  StaffRow,
  UserInfo,
} from '@/model/user'
import type { ByUuid, Form, Ids, Query, SmsArg } from './arguments'
import { change, create, del, get, post, put } from './endpoint'

type ByMechanism = Ids<'mechanism'>
type ByCircle = Ids<'circle'>
type ByCircleUser = Ids<'circle' | 'user'>
type CircleEntry = Ids<'circle' | 'id'>
type PhoneArg = { sendPhone: string }
type CodeArg = { test_code: string }
type NewPhone = Done & { token: string; userinfo: UserInfo }
type Certification = Record<'type' | 'card_front' | 'card_back' | 'card_number' | 'card_name', string>
type StaffArg = { mechanism_id: Id; center_id?: Id; flag?: 1 }
type Face = { name: string; avatar: string }
/** `params` is an `InvitationRecord` as JSON text. */
type InviteArg = { mechanism: Id; role: MemberRole; params: string; phone?: string }
type MemberArg = Ids<'mechanism' | 'user'>
type Members = Answer<AgencyMember[]> & { role: Partial<Record<MemberRole, string>> }
type WholeAgency = Answer<Agency> & { all_user: AgencyMember[]; role: Members['role']; hots?: number }
type NoticesArg = { type: string; is_read: '0' | '1' }
type ProjectForm = Partial<Project> & { is_submit: 0 | 1; is_fast?: 1 }
type Submitted = Answer<{ id: Id; is_repeat?: Flag }>
type WholeCustomer = Answer<Customer> & Pick<CustomerDetail, 'last_time'> & { manage_user?: CustomerKeeper }
type CardsArg = ByCircle & Query<Paged & { filter?: string; q?: string; circle?: Id }>
type CircleSearch = Paged & { search: string }
type PostSearch = ByCircle & { query: string }
type FootprintArg = Ids<'circle' | 'userId'>
type PostAction = Ids<'release'> & { action: string; shield_user?: 'shield' }
type ColumnAction = PostAction & Ids<'column'>
type AnyAction = Ids<'id'> & { action: string }
type Reply = Ids<'release' | 'parent_user_id'> & { comment: string }
type CirclesWithMembers = Answer<{ circle: LegacyCircle; user: CircleMember[] }[]>
type Choices = string[] | Record<string, string>

// Session
export { getAppUserInfo, getAuth } from './ownRecord'
export const exitLogin = post.path<void, Done>('/user/auth/logout')

// Profile and settings
export const updateUser = post.body<Partial<Profile>, Done>('/user/edit')
export const useredit = post.body<Partial<Profile>, Done & UserInfo>('/user/edit')
export const unauthorizeds = post.body<PhoneId, Done>('/user/edit')
// 1 turns youth mode on, 2 off.
export const updateUserMode = post.body<{ type: 1 | 2 }, Done>('/user/isyouthmode')
export const interestList = get.params<Query, Answer<{ name: string }[]>>('/news/interest')
export const subFeedBack = create.body<Feedback, Done>('/user/feedback')
export const feedbackList = get.params<Query, BareList<FeedbackEntry>>('/user/feedbacklist')

// Change of the phone number
export const sendOldPhoneMsg = post.body<PhoneArg, Done>('/user/updateusedphone')
export const checkOldPhone = create.body<PhoneArg & CodeArg, Done>('/user/usedcheckingphone')
export const sendNewPhoneMsg = post.body<PhoneArg, Done>('/user/updatenewphone')
export const updatePhone = create.body<PhoneArg & CodeArg, NewPhone>('/user/updatephone')

// Real-name certification and accounts of other services
export const realattestation = post.body<Certification, Done>('/user/certified')
export const userIdentGo = get.params<Query, Answer<{ url: string } | null>>('/user/to/certified')
export const userIdentCheck = post.path<void, Answer>('/user/check/certified')
export const otherInfoBind = post.body<OtherAccount, Done>('/user/auth/{type}/bind/socialite')
export const unbindOtherparty = post.body<Pick<OtherAccount, 'type'>, Done>('user/auth/{type}/untie')

// Deactivation of the account
export const clearMoney = post.path<void, Done>('user/clear/money')
export const canCel = post.body<{ phone: string }, Done>('user/cancel')
export const logoffConfirm = post.path<void, Done>('/user/logoff/confirm')

// Follows, likes and blocks
export const userLike = post.body<Ids<'uid'>, Done>('/user/like')
export const userUnlike = post.body<Ids<'uid'>, Done>('/user/unlike')
export const roomRoomDetailExt = get.object<StaffArg, Answer<StaffRow[]>>('/room/room/detail/ext')
export const checkBlack = get.params<Ids<'target_uid'>, Answer<Flag>>('user/check_black?target_uid={target_uid}')

// Contacts and group chats
export const mobileContacts = get.params<Query, BareList<Contact>>('/im/mobilecontacts')
export const searchUser = get.params<{ keyword: string }, BareList<FoundUser>>('/im/searchuser?keyword={keyword}')
export const searchUserId = get.params<Ids<'byid'>, BareList<FoundUser>>('/im/searchuser?byid={byid}')
export const addFriends = create.body<Ids<'uuid' | 'user_id'> & Face, Done>('/im/addfriends')
export const newFriends = get.params<Query, BareList<FriendRequest>>('/im/newfriends')
export const acceptFriends = post.body<Ids<'request_id'>, Done>('/im/acceptfriends')
export const checktest = create.body<Ids<'user_id'> & Face & { userList: string }, Done>('/im/launchgroupchat')
export const groupChatList = get.params<Query, BareList<GroupChat>>('/im/groupchatlist')
export const groupChatInterface = get.params<ByUuid, BareList<GroupChat>>('/im/groupchatinterface?uuid={uuid}')
// A `userList` of "[]" dissolves the group.
export const editgroup = post.body<Ids<'imid'> & Partial<Face & { userList: string }>, Done>('/im/editgroup')

// Notices and messages
export const newsstatistics = get.params<Query, Answer<{ notice: number }>>('/notify/count')
export const messageCountNum = get.object<object, Answer<{ notify: number; call_me: number; chat?: number }>>(
  '/user/message/unread/count_num',
)
export const readnotice = post.body<Ids<'notice_id'>, Done>('/im/readnotice')
export const delnotice = post.body<Ids<'notice_id'>, Done>('/im/delnotice')
export const notifyType = get.params<NoticesArg, Answer<Notice[]>>('/notify/{type}/list?is_read={is_read}')
export const noticeMessageList = get.object<Paged & { type: InboxKind }, Answer<Message[]>>('/user/{type}/message')
export const messageRead = post.body<Ids<'message_id'>, Done>('/user/message/read')
/** Marks the messages up to `message_id` as read. */
export const messageReadAll = post.body<{ type_flag: InboxKind } & Ids<'message_id'>, Done>('/user/message/read_all')
export const messageTop = post.body<Ids<'message_id'>, Done>('/user/message/top')
export const delMessage = del.body<Ids<'message_id'>, Done>('/user/message')
export const noticeMessageDelete = del.body<Ids<'id'>, Done>('/user/message/{id}')
export const dynamicList = get.object<Paged & Ids<'uid'> & { action: ActivityKind }, NestedPage<FeedItem>>(
  '/api/news/msg',
)

// Agencies and their members
export const joined = get.params<Query<Paged>, Answer<Membership[]>>('/mechanism/joined')
export const mechanisminfo = get.params<ByMechanism, WholeAgency>('/mechanism/{mechanism}/info')
export const mechanismuser = get.params<ByMechanism, Members>('mechanism/{mechanism}/user')
export const mechanismUserList = get.params<ByMechanism, Members>('/mechanism/{mechanism}/user')
export const mechanism = create.body<InviteArg, Answer<{ invite: string }>>('/mechanism/{mechanism}/invite')
export const updataMechanismUser = post.body<Form<'mechanism'>, Done>('/mechanism/user/{mechanism}/update')
export const deleteMechanismUser = post.body<MemberArg, Done>('/mechanism/{mechanism}/user/{user}/remove')
export const mechanismUserQuit = post.path<void, Done>('/user/quit/org')

// New-home projects
export const project = create.body<ProjectForm, Submitted>('/room/project')
export const editProject = post.body<Partial<Project> & Ids<'id'>, Done>('/room/project/{id}')
export const projectHouse_type = create.body<Partial<HouseType> & Ids<'id'>, Done>('/room/project/{id}/house_type')
export const house_typeCreate = get.params<Query, Answer<Choices>>('/room/project/house_type/create')

// Customers
export const clientCreate = get.params<Query, Answer<{ way: Choices; type: Choices }>>('/mechanism/client/create')
export const clientEnter = create.body<Form, Done>('/mechanism/client/enter')
export const clientID = get.params<Ids<'client'>, WholeCustomer>('/mechanism/client/{client}')

// Older circles: settings and members
export const circleCardType = get.params<CardsArg, LegacyCirclePage>('/circle/{circle}/card')
export const circleCardList = get.params<ByCircle, LegacyCirclePage>('/circle/{circle}/card')
export const getCircleSetting = get.params<ByCircle, Answer<LegacySettings | null>>('/circle/{circle}/setting')
export const updataCircleSetting = post.body<ByCircle & Partial<LegacySettings>, Done>('/circle/{circle}')
export const operation = get.params<ByCircle, Answer<LegacyPost[]>>('/circle/{circle}/operation')
export const checkInList = get.params<ByCircle, Answer<LegacyClock[]>>('/circle/{circle}/check/in')
export const incheck = get.params<Ids<'circle' | 'check'>, Answer<LegacyClock>>('/circle/{circle}/check/in/{check}')
export const signcheck = post.body<Ids<'check'>, Done>('/circle/{check}/sign/in')
export const getInfoType = get.params<PostSearch, Answer<LegacyPost[]>>('/circle/{circle}/card?q={query}')
export const circleQuery = get.path<CircleSearch, Answer<CircleArticle[]>>('/circle/query?search={search}&page={page}')
export const getCircleUser = get.params<ByCircleUser, Answer<LegacyCard>>('/circle/{circle}/info/{user}')
export const updateCircleUsers = post.body<ByCircleUser & { nickname: string }, Done>('/circle/{circle}/{user}/update')
export const footprint = get.params<FootprintArg, Answer<LegacyPost[]>>('/circle/{circle}/footprint/{userId}')
export const shieldList = post.body<ByCircle, Answer<CircleMember[]>>('/circle/{circle}/shield/list')
export const interested = get.params<{ take: number }, LegacyCircle[]>('/circle/interested?take={take}')
export const home = post.body<Ids<'id'> & { agency_flag: 0 | 1 }, Answer<{ circle: LegacyCircle }[]>>('/circle/home')
export const inviteJoin = change.params<ByUuid & Query<{ circle: Id; role: number }>, Done>(
  'circle/confirm/invite?uuid={uuid}',
)

// Older circles: posts and comments
export const dataRelease = create.body<LegacyPostDraft, Done>('/circle/{circle}/release')
export const releaseLaunch = create.body<LegacyPostDraft, Done>('/circle/{circle}/release')
export const releaseDex = get.params<Ids<'release'>, Answer<LegacyPost>>('/circle/release/{release}')
export const circleDelete = del.body<Ids<'id'>, Done>('/circle/release/{id}')
export const updataOperateCollect = post.body<PostAction, Done>('/circle/{release}/operate/{action}')
export const operateLike = post.body<PostAction, Done>('/circle/{release}/operate/{action}')
export const operateCancel = post.body<PostAction, Done>('/circle/{release}/operate/{action}')
export const operateIncome = post.body<ColumnAction, Done>('/circle/{release}/operate/{action}?column={column}')
export const operateRelieve = post.body<AnyAction, Done>('/circle/{id}/operate/{action}')
export const comment = create.body<Ids<'release'> & { comment: string }, Done>('/circle/comment/{release}/comment')
export const commentReply = create.body<Reply, Done>('/circle/reply/{release}/comment?parent_id={parent_user_id}')
export const commentList = get.params<Ids<'release'>, Answer<LegacyComment[]>>('/circle/{release}/comment/list')

// Older circles: columns and topics
export const getColumn = get.params<ByCircle, Answer<LegacyColumn[]>>('/circle/{circle}/column')
export const getTopic = get.params<ByCircle, Answer<{ id: Id; topic: string }[]>>('/circle/{circle}/topic')
export const deleteTopic = del.body<CircleEntry, Done>('/circle/{circle}/topic/{id}')

// Part of the interface, called by no page
export const follow = post.body<Ids<'follow_id'>, Done>('/user/follow')
export const cancelFollow = post.body<Ids<'follow_id'>, Done>('/user/cancelfollow')
export const noticelist = get.params<Query, BareList<Notice>>('/im/noticelist')
export const dynamiclist = get.params<Query, BareList<Notice>>('/im/dynamiclist')
export const mechanisminvite = change.params<ByUuid, Done>('mechanism/confirm/invite?uuid={uuid}')
export const projectId = get.params<Ids<'project'>, Answer<Project>>('/room/project/{project}')
export const sendSms = post.body<SmsArg, Done>('/{type}/sms/send')
export const imsearch = get.params<Query, BareList<FoundUser>>('/user/imsearch')
export const relatedtome = get.params<Query, BareList<Notice>>('/im/relatedtome')
export const applyAttestation = post.body('/mch/applyAttestation')
export const upload = post.body('/file/upload')
export const circle = create.body('/circle')
export const setting = get.params<ByCircle, Answer<LegacySettings | null>>('/circle/{circle}/setting')
export const invite = post.body<Form<'circle'>>('/circle/{circle}/invite')
export const group = get.params<Query, Answer<{ name: string; circle: LegacyCircle[] }[]>>('/circle/group')
export const discovery = get.params<Paged, Answer<LegacyCircle[]>>('/circle/discovery?page={page}')
export const ranking = get.params<{ type: string }, Answer<LegacyCircle[]>>('/circle/{type}/ranking')
/** Pages use the operation of the same name in `circle.ts`. */
export const circleUserList = get.params<ByCircle, Answer<CircleMember[]>>('/circle/{circle}/user')
export const circleShieldList = get.object<Paged, CirclesWithMembers>('/circle/shield')
export const column = create.body<Form<'circle'>>('/circle/{circle}/column')
export const checkIn = post.body<Form<'circle'>>('/circle/{circle}/check/in')
export const unsetIdent = post.path<void, Done>('/user/cancle/certified')
export const pushlists = get.params<Query, BareList<Notice>>('/im/pushlist')
export const deleteMechanism = del.body<ByMechanism, Done>('/mechanism/{mechanism}')
export const importMail = post.body<{ list: BookEntry[] }, Done>('/im/importmail')
export const mailList = get.params<Query, BareList<BookEntry & { user: Person | null }>>('/im/maillist')
export const notifyDynamicList = get.object<Paged, BareList<Notice>>('/common/notify/dynamic')
export const notifyPushList = get.object<Paged, BareList<Notice>>('/common/notify/push')
export const notifyList = get.params<{ type: InboxKind } & Query, Answer<Message[]>>('/user/{type}/message')
export const notifyCount = get.params<Query, Answer<{ notice: number }>>('/notify/count')
export const userLogoff = post.body<{ phone: string }, Done>('/user/logoff')
export const qualityList = get.params<Paged>('user/qualitylist?page={page}&limit={limit}')
export const qualityDetails = get.params<Ids<'quality_id'>, Answer<Person>>(
  '/user/qualitydetails?quality_id={quality_id}',
)
export const wechatBind = post.body('/user/wechatbinding')
export const qqBind = post.body('/user/qqbinding')
export const alipayBind = post.body('/user/alibinding')
export const appleBind = post.body('/user/applebinding')
export const roomproject = get.params('/room/project')
export const projectQ = get.params<{ q: string }>('/room/project?q={q}')
export const detailCreate = get.params<Query, Answer<Record<string, Choices>>>('/room/project/detail/create')
export const projectMatching = post.body<Form<'id'>>('/room/project/{id}/matching')
export const mechanismList = get.params<Ids<'id'>>('/mechanism/client/{id}/list')
export const operateList = post.body<AnyAction, Done>('/circle/{id}/operate/{action}')
export const createCircle = get.params<Query, Answer<CircleTheme[]>>('/circle/create')
export const circleInfoUpdate = post.body<ByCircle & Partial<LegacySettings>, Done>('/circle/{circle}')
export const editSetting = put.body<ByCircle & Partial<LegacySettings>, Done>('/circle/{circle}/setting')
export const joinCircle = post.body<ByCircle, Done>('/circle/join/{circle}')
export const quitCircle = post.body<ByCircle, Done>('/circle/quit/{circle}')
export const circleTypeList = get.params<ByCircle, Answer<LegacyPost[]>>('/circle/{circle}/list')
export const updateCircleUser = post.body<
  ByCircleUser & { role: typeof circleRole.admin | typeof circleRole.member },
  Done
>('/circle/{circle}/change/{user}')
export const circleUpdate = post.body<ByCircleUser & { nickname: string }, Done>('/circle/{circle}/{user}/update')
export const circleExpireList = get.object<Paged & ByCircle, Answer<CircleMember[]>>('/circle/{circle}/expire_user')
export const circleBlockList = get.object<Paged, CirclesWithMembers>('/circle/block')
export const circleUnblock = post.body<Form<'circle'>>('/circle/{circle}/unblock/attitude')
export const circleUnperate = post.body<Form<'circle'>>('/circle/{circle}/lift/attitude')
export const payQuestion = create.body<Form<'circle' | 'user'>>('/circle/{circle}/question/{user}')
export const addRelease = create.body<LegacyPostDraft, Done>('/circle/{circle}/release')
export const updataRelease = put.body<Form<'release'>>('/circle/release/{release}')
export const operateShare = post.body<AnyAction, Done>('/circle/{id}/operate/{action}')
export const operateCollection = post.body<AnyAction, Done>('/circle/{id}/operate/{action}')
export const operateTopping = post.body<AnyAction, Done>('/circle/{id}/operate/{action}')
export const operateReport = post.body<AnyAction, Done>('/circle/{id}/operate/{action}')
export const operateListPut = put.body<Form<'circle' | 'type'>>('/circle/{circle}/operate/{type}')
export const operateDelete = del.body<Form<'circle' | 'type'>>('/circle/{circle}/operate/{type}')
export const operateDetails = get.params<Ids<'circle' | 'type' | 'id'>>('/circle/{circle}/operate/{type}/{id}')
export const circleCommentReply = create.body<Form<'release'>>('/circle/reply/{release}/comment')
export const putColumnId = put.body<Form<'circle' | 'id'>>('/circle/{circle}/column/{id}')
export const columnId = del.body<CircleEntry, Done>('/circle/{circle}/column/{id}')
export const postTopic = create.body<Form<'circle'>>('/circle/{circle}/topic')
export const putTopic = put.body<Form<'circle' | 'id'>>('/circle/{circle}/topic/{id}')
// The id follows "topic" without a slash.
export const getTopicId = get.params<CircleEntry, Answer<CircleLabel>>('/circle/{circle}/topic{id}')
export const postLabel = create.body<Form<'circle'>>('/circle/{circle}/label')
export const putLabel = put.body<Form<'circle' | 'id'>>('/circle/{circle}/label/{id}')
export const deleteLabel = del.body<CircleEntry, Done>('/circle/{circle}/label/{id}')
export const LabelList = get.params<ByCircle, Answer<CircleLabel[]>>('/circle/{circle}/label')
export const getLabelId = get.params<CircleEntry, Answer<CircleLabel>>('/circle/{circle}/topic{id}')
export const checkcheck = get.params<Ids<'circle' | 'check'>, Answer<LegacyClock>>(
  '/circle/{circle}/check?check={check}',
)
export const circleMake = create.body<Form<'commodity'>>('/order/{commodity}/make')
