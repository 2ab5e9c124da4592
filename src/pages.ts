/** The page table: path, title, login flag, name and window settings. */
import type { BarButton, PageRecord, PageWindow } from './platform/pages'

interface PageSettings extends PageWindow {
  needLogin?: boolean
  name?: string
}

export type PageEntry<Path extends string = string> = Omit<PageRecord, 'load'> & { path: Path }

declare module './platform/page' {
  interface KnownPages {
    path: (typeof pages)[number]['path']
  }
}

const page = <Path extends string>(
  path: Path,
  title: string,
  { needLogin, name, ...window }: PageSettings = {},
): PageEntry<Path> => ({
  path,
  title,
  name,
  meta: { needLogin },
  window,
})
const button =
  (side: BarButton['side']) =>
  (text: string, icon?: BarButton['icon']): BarButton => ({ side, text, icon })
const left = button('left')
const right = button('right')
const searchable = { buttons: [right('', 'search')] }

export const ENTRY = 'pages/home/homePage/guide'
export const HOME = 'pages/home/homePage/index'

// prettier-ignore
export const pages = [
  page('components/ArticleCardWrapper/articleOutlink', ''), // 文章外链
  page('components/comment/whole', '', { needLogin: true, name: 'whole', bar: 'custom' }), // 评论回复
  page('components/search/search1', '搜索', { bar: 'custom' }), // 搜索TA的全部内容
  page('pages/IM/chat/groupChat/groupChat', '群', { needLogin: true, bar: 'custom' }),
  page('pages/IM/chat/groupChat/member', '聊天信息', { needLogin: true }),
  page('pages/IM/chat/privateChat/privateChat', '', { needLogin: true, bar: 'custom' }), // 私聊（托管聊天）
  page('pages/IM/chatuser/chatuser', '群聊', { needLogin: true, buttons: [right('新建')] }),
  page('pages/IM/contacts/contacts', '通讯录', { needLogin: true }),
  page('pages/IM/conversations/conversations', '会话', { needLogin: true, bar: 'custom' }),
  page('pages/IM/list/push', '推送', { needLogin: true }), // 样例
  page('pages/IM/list/quotation', '新房行情'), // 样例
  page('pages/IM/list/subscribe', '订阅号'), // 样例
  page('pages/IM/list/service', '新房热门咨询'), // 样例
  page('pages/IM/list/web', '推文'),
  page('pages/IM/list/addUser', '添加新朋友', { needLogin: true }),
  page('pages/IM/list/newUser', 'Quorvi', { needLogin: true, bar: 'custom' }), // 新的朋友
  page('pages/IM/list/userList', '邀请群成员', { needLogin: true }),
  page('pages/IM/list/addchatuers', '添加群成员', { needLogin: true }),
  page('pages/IM/list/link', '链接'),
  page('pages/IM/list/setTitle', '', { needLogin: true }), // 修改群聊名称，样例
  page('pages/IM/login/login', '登录', { bar: 'white' }),
  page('pages/IM/mine/mine', '我的', { needLogin: true }),
  page('pages/chat/chat', '', { bar: 'custom' }), // 私信
  page('pages/circle/info', '', { needLogin: true, name: 'info', bar: 'custom' }), // 圈子首页
  page('pages/circle/info2', '', { needLogin: true, name: 'info', bar: 'custom' }), // 圈子首页，旧版
  page('pages/circle/ciecleSearch', '搜索'),
  page('pages/circle/punch', 'Quorvi', { name: 'punch', bar: 'custom' }), // 圈子介绍
  page('pages/circle/specialSet', '', { needLogin: true, name: 'specialSet', bar: 'custom' }), // 管理专栏
  page('pages/circle/details', '详情', { name: 'details' }),
  page('pages/circle/details2', 'Quorvi', { bar: 'custom' }), // 圈文详情，旧版
  page('pages/circle/more', '更多', { needLogin: true, name: 'more' }),
  page('pages/circle/look', '不看TA', { needLogin: true, name: 'look' }),
  page('pages/circle/nodetails', '详情', { needLogin: true }),
  page('pages/circle/sharePage', '', { needLogin: true }), // 邀请函
  page('pages/circle/cirHome', '我的圈子', { needLogin: true, buttons: [right('下一步')] }),
  page('pages/circle/search', '搜索', { bar: 'custom' }), // 搜索所有圈子的主题
  page('pages/circle/selection', 'Quorvi', { needLogin: true, bar: 'custom' }), // 专栏选择
  page('pages/circle/cardOk', ''), // 打卡详情
  page('pages/circle/tryInfo', 'Quorvi', { needLogin: true, bar: 'custom' }), // 正式运营
  page('pages/circle/allCircle', 'Quorvi', { needLogin: true, bar: 'custom' }), // 更多优质星球，样例
  page('pages/circle/blockMember', 'Quorvi', { needLogin: true, bar: 'custom' }), // 黑名单
  page('pages/circle/shieldMember', 'Quorvi', { needLogin: true, bar: 'custom' }), // 屏蔽名单
  page('pages/circle/askQuestion', 'Quorvi', { bar: 'custom' }), // 提问
  page('pages/circle/circleSearch', '搜索', { bar: 'custom' }), // 搜索圈子，样例
  page('pages/circle/circleApprove', 'Quorvi', { bar: 'custom' }), // 审批请求
  page('pages/circle/circleLevel', 'Quorvi', { bar: 'custom' }), // 未续期成员
  page('pages/circle/interactive', '圈子互动', { needLogin: true, bar: 'custom' }),
  page('pages/circle/cicrcleMenu/cicrcleMenu', 'Quorvi', { needLogin: true, bar: 'custom' }), // 圈子菜单
  page('pages/circle/edit/editCon', '', { needLogin: true, noBack: true, buttons: [left('', 'close'), right('下一步')] }), // 发表主题
  page('pages/circle/edit/editConTwo', '', { needLogin: true, noBack: true, buttons: [left('', 'close'), right('发布')] }), // 打卡、作业、回答
  page('pages/circle/edit/addTopic', 'Quorvi', { search: '添加标签', buttons: [right('完成')] }), // 添加标签
  page('pages/circle/edit/topicAdmin', '', { needLogin: true, buttons: [right('管理')] }), // 话题管理
  page('pages/circle/edit/articleSave', ''), // 发布设置
  page('pages/circle/functionality/clock', 'Quorvi', { bar: 'custom' }), // 创作闹钟
  page('pages/circle/info/columnArticle', 'Quorvi', { bar: 'custom' }), // 专栏内容
  page('pages/circle/labelArt/index', ''), // 标签下的圈文
  page('pages/circle/setUp/circle', '圈子名片', { needLogin: true, name: 'circle' }),
  page('pages/circle/setUp/partner', '邀请合伙人', { needLogin: true, name: 'partner' }),
  page('pages/circle/setUp/guest', '邀请嘉宾', { needLogin: true, name: 'guest' }),
  page('pages/circle/setUp/special', '圈子专栏', { needLogin: true, name: 'special' }),
  page('pages/circle/setUp/edit', '编辑资料', { needLogin: true, name: 'edit' }),
  page('pages/circle/setUp/manageList', '圈子管理', { needLogin: true, name: 'manageList' }),
  page('pages/circle/setUp/problem', '', { needLogin: true, name: 'problem' }), // 向他们提问
  page('pages/circle/setUp/member', '圈子成员', { needLogin: true }),
  page('pages/circle/setUp/label', '标签管理', { needLogin: true }),
  page('pages/circle/setUp/pdfWeb', 'Quorvi', { bar: 'custom' }), // 查看文件
  page('pages/circle/setUp/footprint', '足迹', { needLogin: true }),
  page('pages/circle/setUp/download', '查看文件', { needLogin: true }),
  page('pages/circle/setUp/cadr', '全部打卡挑战'),
  page('pages/circle/setUp/open', '全部作业题目'),
  page('pages/circle/setUp/memberJoinType', 'Quorvi', { needLogin: true, bar: 'custom' }), // 成员加入方式
  page('pages/circle/setUp/memberJoinCallback', 'Quorvi', { bar: 'custom' }), // 成员加入自动回复
  page('pages/circle/setUp/contentPermissions', 'Quorvi', { needLogin: true, bar: 'custom' }), // 设置内容保护权限
  page('pages/circle/setUp/term', 'Quorvi', { needLogin: true, bar: 'custom' }), // 设置加入费用
  page('pages/circle/setUp/editCard', 'Quorvi', { needLogin: true, bar: 'custom' }), // 修改圈子名片
  page('pages/circle/setUp/discount', '续费折扣设置'),
  page('pages/circle/setUp/release/release', 'Quorvi', { needLogin: true, bar: 'custom' }), // 设置发布权限
  page('pages/circle/setUp/renewal/renewal', '续期许可'),
  page('pages/discuss/list', 'Quorvi'), // 参与讨论
  page('pages/home/circle/foundCircle', '创建圈子', { needLogin: true, name: 'foundCircle', bottom: 150 }),
  page('pages/home/circle/foundChallenge', '设置打卡挑战', { noBack: true, buttons: [left('', 'close'), right('发布')] }),
  page('pages/home/circle/startClock', '', { noBack: true, buttons: [right('', 'more')] }), // 打卡挑战，样例
  page('pages/home/circle/goSignUp', '', { noBack: true, buttons: [right('', 'close')] }), // 打卡规则
  page('pages/home/components/search', '搜索', { bar: 'custom' }), // 猜你想搜
  page('pages/home/eightPage/newHouse', '新房', searchable),
  page('pages/home/eightPage/secondHouse', '二手房', searchable),
  page('pages/home/eightPage/thirdHouse', '租赁', searchable),
  page('pages/home/eightPage/fourHouse', '商办', searchable),
  page('pages/home/eightPage/serve', '服务'),
  page('pages/home/eightPage/findHouse', '找房', searchable),
  page('pages/home/homePage/guide', '', { bar: 'custom' }), // 启动页
  page('pages/home/homePage/index', 'Quorvi', { name: 'index', bar: 'custom', noScroll: true, alone: true }), // 首页
  page('pages/home/homePage/customerService', 'Quorvi'), // 客服
  page('pages/home/informationDetails/index', '文章详情', { bar: 'custom' }),
  page('pages/home/informationDetails/glanceOver', '预览', { bar: 'custom' }), // 文章预览
  page('pages/home/informationDetails/glanceOvertwo', '预览', { bar: 'custom' }), // 微文预览
  page('pages/home/informationDetails/qaDetails', '回答详情', { bar: 'custom' }),
  page('pages/home/informationDetails/waterfall', 'Quorvi', { name: 'rentShop', bar: 'custom' }), // 热门楼盘推荐
  page('pages/home/informationDetails/rentShop', 'Quorvi', { name: 'rentShop', bar: 'custom' }), // 商铺
  page('pages/home/informationDetails/consultingList', '文章', { bar: 'custom' }), // 作者的更多文章
  page('pages/home/informationDetails/promotionPage', ''), // 加热推广
  page('pages/home/informationDetails/orderPage', 'Quorvi'), // 支付成功
  page('pages/home/informationDetails/likeShareList', '点赞', { needLogin: true, bar: 'custom' }), // 点赞和转发的人
  page('pages/home/report/index', '举报内容', { needLogin: true }),
  page('pages/home/report/theme', '举报内容', { needLogin: true }),
  page('pages/home/search/search', '搜索', { bar: 'custom', typing: true }),
  page('pages/house/evaluate/evaluate', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房源点评
  page('pages/house/evaluateInfo/evaluateInfo', 'Quorvi', { bar: 'custom' }), // 房源情况，经纪人说
  page('pages/house/floorDict/floorDict', '', { bar: 'custom' }), // 楼盘字典，样例
  page('pages/house/info/index', 'Quorvi', { needLogin: true, bar: 'custom' }), // 编辑房源
  page('pages/house/info/enterRoom', '录入房源', { needLogin: true }),
  page('pages/house/list/sameProjectHouse', '同小区房源', { bottom: 10 }),
  page('pages/house/listing/mainList', 'Quorvi', { needLogin: true, bar: 'custom' }), // 全部房源，旧版
  page('pages/house/listing/basicInformation', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房源录入
  page('pages/house/listing/replenishInfor', '录入房源', { needLogin: true }),
  page('pages/house/listing/mainInfo', 'Quorvi', { bar: 'custom' }), // 房源详情，工作台
  page('pages/house/listing/followup', 'Quorvi', { bar: 'custom' }), // 跟进信息
  page('pages/house/listing/search', 'Quorvi', { needLogin: true, bar: 'custom', typing: true }), // 搜索房源
  page('pages/house/listing/projectInfo', 'Quorvi', { bar: 'custom' }), // 楼盘详情，工作台
  page('pages/house/listing/dealForm/dealForm', '录入信息', { needLogin: true }), // 合作成交
  page('pages/house/listing/details/houeList', '户型列表', { needLogin: true, buttons: [right('新增')] }),
  page('pages/house/listing/details/buildingList', '楼栋列表', { needLogin: true, buttons: [right('新增')] }),
  page('pages/house/listing/details/completeList', '配套列表', { needLogin: true, buttons: [right('新增')] }),
  page('pages/house/listing/details/houseDetails', 'Quorvi', { bar: 'custom' }), // 新房详情，旧版，样例
  page('pages/house/listing/details/businessDetails', 'Quorvi', { bar: 'custom' }), // 商办详情，旧版
  page('pages/house/listing/details/leaseDetails', 'Quorvi', { bar: 'custom' }), // 租赁详情，旧版，样例
  page('pages/house/listing/details/bureauDetails', 'Quorvi', { bar: 'custom' }), // 商铺租赁详情，旧版，样例
  page('pages/house/listing/history/history', 'Quorvi', { needLogin: true, bar: 'custom' }), // 浏览历史
  page('pages/house/listing/mateCustomers/mateCustomers', 'Quorvi', { bar: 'custom' }), // 匹配客源，旧版
  page('pages/house/listing/mateList/mateList', 'Quorvi', { needLogin: true, bar: 'custom' }), // 匹配客源
  page('pages/house/listing/peripheryInfo/peripheryInfo', '周边配套', { needLogin: true, bar: 'custom' }),
  page('pages/house/listing/projectInfo/webView', 'Quorvi', { bar: 'custom' }), // VR全景、楼盘文档
  page('pages/house/listing/room/wholeroom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 全部房源
  page('pages/house/listing/room/seachRoom', 'Quorvi', { needLogin: true, bar: 'custom', typing: true }), // 搜索房源
  page('pages/house/listing/room/myRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 我的房源
  page('pages/house/listing/room/cooperateRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 合作房源
  page('pages/house/listing/room/publicRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房源公共池
  page('pages/house/listing/room/fortyEightHourRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 48H新上
  page('pages/house/listing/room/dealRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房源成交，旧版
  page('pages/house/listing/room/dealInstitutionRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房源成交
  page('pages/house/listing/room/selectRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 选择成交房源
  page('pages/house/listing/room/allAnswer/allAnswer', '', { bar: 'custom' }), // 楼盘问答，全部回答
  page('pages/house/listing/room/answer/answer', '', { bar: 'custom' }), // 回答楼盘问题
  page('pages/house/listing/room/askAnswer/askAnswer', '', { bar: 'custom' }), // 楼盘问答
  page('pages/house/listing/tool/followUp', '跟进信息', { needLogin: true, name: 'questions', noBack: true, bottom: 150, buttons: [left('', 'back'), right('写跟进')] }), // 样例
  page('pages/house/listing/tool/takeLook', '带看信息', { needLogin: true, name: 'questions', noBack: true, bottom: 150, buttons: [left('', 'back')] }), // 样例
  page('pages/house/operation/report', '举报房源', { needLogin: true }),
  page('pages/house/propertyButler/commentManage/commentManage', 'Quorvi', { needLogin: true, bar: 'custom' }), // 评论管理
  page('pages/house/propertyButler/communityCorrection/communityCorrection', '楼盘纠错'),
  page('pages/house/propertyButler/roomDrafts/roomDrafts', 'Quorvi', { needLogin: true, bar: 'custom' }), // 草稿箱，房源
  page('pages/house/purchaseTools/houseValuation/houseValuation', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房屋估值
  page('pages/house/purchaseTools/houseValuationInfo/houseValuationInfo', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房产估值，结果
  page('pages/house/purchaseTools/houseValuationRecord/houseValuationRecord', 'Quorvi', { needLogin: true, bar: 'custom' }), // 估值记录
  page('pages/house/selectCommunity/selectCommunity', 'Quorvi', { needLogin: true, bar: 'custom', typing: true }), // 选择楼盘
  page('pages/house/selectMechanismin/selectMechanismin', 'Quorvi', { needLogin: true, bar: 'custom', typing: true }), // 选择机构人员
  page('pages/houseDetail/helpMe', '帮我找房', { name: 'helpMe', bottom: 150 }), // 样例
  page('pages/houseDetail/index', '新房详情', { needLogin: true, bar: 'custom' }),
  page('pages/houseDetail/similarHouse', '户型房源推荐'),
  page('pages/houseDetail/more/housing', 'Quorvi', { name: 'checkIn', bar: 'custom', bottom: 150 }), // 找小区，样例
  page('pages/houseDetail/more/checkIn', 'Quorvi', { name: 'checkIn', bar: 'custom', bottom: 150 }), // 打卡榜
  page('pages/houseDetail/more/answer', 'Quorvi', { name: 'answer', bar: 'custom' }), // 买房问大家
  page('pages/houseDetail/more/questions', '提问', { name: 'questions', bottom: 150 }),
  page('pages/houseDetail/more/used', '推荐二手房', { name: 'used', bottom: 150 }),
  page('pages/houseDetail/more/circleWealth', 'Quorvi', { name: 'circleWealth', bar: 'custom', bottom: 150 }), // 圈子财富榜
  page('pages/houseDetail/more/houseInformation', '房屋信息'),
  page('pages/houseDetail/more/housingMore', '房屋信息'), // 样例
  page('pages/houseDetail/more/isLease', 'Quorvi', { bar: 'custom' }), // 小区攻略，样例
  page('pages/houseDetail/more/lookHouse', '预约看房', { needLogin: true }), // 样例
  page('pages/houseDetail/more/map', '地图找房', { bar: 'custom' }),
  page('pages/houseDetail/more/month', 'Quorvi', { bar: 'custom' }), // 房贷计算
  page('pages/houseDetail/more/goldBroker', '金牌置业顾问'),
  page('pages/houseDetail/more/dynamicMore', '更多动态', { needLogin: true }),
  page('pages/houseDetail/more/moreInfo', '更多'),
  page('pages/houseDetail/more/moreLookList', '带看反馈'),
  page('pages/houseDetail/more/charts', 'Quorvi', { name: 'circleWealth', bar: 'custom', bottom: 150 }), // 榜单
  page('pages/houseDetail/more/jobs', '查看作业'),
  page('pages/houseDetail/morePersonnel/morePersonnel', '机构人员'),
  page('pages/houseDetail/moreRoom/moreRoom', '机构房源'),
  page('pages/houseDetail/newsComment/newsComment', '用户评价'),
  page('pages/houseDetail/rentalDetails/index', '租房详情', { bar: 'custom' }), // 旧版
  page('pages/houseDetail/roomCollection/roomCollection', 'Quorvi', { needLogin: true, bar: 'custom' }), // 收藏关注
  page('pages/houseDetail/roomDetail/index', '房源详情', { needLogin: true, bar: 'custom' }),
  page('pages/houseDetail/roomDetail/moreComment', '更多点评'),
  page('pages/houseDetail/roomDetail/contrastPage', '房源对比'),
  page('pages/houseDetail/secondDetails/payment', 'Quorvi', { name: 'checkIn', bar: 'custom', bottom: 150 }), // 参考首付明细，样例
  page('pages/houseDetail/secondDetails/detailsMonth', 'Quorvi', { name: 'checkIn', bar: 'custom', bottom: 150 }), // 月供明细，样例
  page('pages/houseDetail/secondDetails/index', '二手房详情', { bar: 'custom' }), // 旧版
  page('pages/houseDetail/secondHouse/index', '小区详情', { bar: 'custom' }),
  page('pages/houseDetail/servicePage/index', 'Quorvi', { bar: 'custom' }), // 机构服务，样例
  page('pages/login/bingPhone', '登录', { name: 'bingPhone', bar: 'white' }),
  page('pages/login/web', 'Quorvi', { name: 'web', bar: 'white' }), // 登录时的网页协议
  page('pages/login/phone', '登录', { name: 'phone', bar: 'white' }),
  page('pages/mi/Customer/index', 'Quorvi', { needLogin: true, bar: 'custom' }), // 全部客源，旧版
  page('pages/mi/Customer/customerDetails', 'Quorvi', { needLogin: true, bar: 'custom' }), // 客源详情
  page('pages/mi/Customer/selectRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 选择房源
  page('pages/mi/Customer/leadLook', 'Quorvi', { needLogin: true, bar: 'custom' }), // 客源的全部带看
  page('pages/mi/Customer/add', '录入客源', { needLogin: true }), // 旧版
  page('pages/mi/Customer/perfect', '录入客源', { needLogin: true }), // 旧版
  page('pages/mi/Customer/edit', '录入客源', { needLogin: true }), // 旧版
  page('pages/mi/Customer/shoppingCart', '配房车', { needLogin: true, buttons: [right('添加')] }), // 样例
  page('pages/mi/Customer/addtwo', '编辑信息', { needLogin: true }), // 旧版
  page('pages/mi/Customer/followUp', '跟进信息', { needLogin: true }), // 样例
  page('pages/mi/Customer/enterClient', 'Quorvi', { needLogin: true, bar: 'custom' }), // 客源录入
  page('pages/mi/Customer/seachCustomer', 'Quorvi', { needLogin: true, bar: 'custom', typing: true }), // 搜索客源
  page('pages/mi/Customer/wholeCustomer', 'Quorvi', { needLogin: true, bar: 'custom' }), // 全部客源
  page('pages/mi/Customer/myCustomer', 'Quorvi', { needLogin: true, bar: 'custom' }), // 我的客源
  page('pages/mi/Customer/makeLook', 'Quorvi', { needLogin: true, bar: 'custom' }), // 安排看房日程
  page('pages/mi/Customer/cooperateCustomer', 'Quorvi', { needLogin: true, bar: 'custom' }), // 合作客源
  page('pages/mi/Customer/publicCustomer', 'Quorvi', { needLogin: true, bar: 'custom' }), // 客源公共池
  page('pages/mi/Customer/obtainCustomer', 'Quorvi', { needLogin: true, bar: 'custom' }), // 客源获取
  page('pages/mi/Customer/lookDetails', 'Quorvi', { needLogin: true, bar: 'custom' }), // 带看详情
  page('pages/mi/Customer/houseViewSchedule', 'Quorvi', { needLogin: true, bar: 'custom' }), // 看房日程
  page('pages/mi/Customer/checkboxRoom/checkboxRoom', 'Quorvi', { needLogin: true, bar: 'custom' }), // 选择房源
  page('pages/mi/Customer/compent/city', '选择城市', { needLogin: true }), // 旧版
  page('pages/mi/Customer/compent/further', '写跟进', { needLogin: true }),
  page('pages/mi/Customer/compent/quarters', 'Quorvi', { needLogin: true, search: '请输入小区名称', buttons: [right('搜索')] }), // 选择小区，旧版
  page('pages/mi/Customer/compent/sale', 'Quorvi', { needLogin: true, search: '请输入意向楼盘', buttons: [right('搜索')] }), // 选择意向楼盘，旧版
  page('pages/mi/Customer/compent/Allotment', '识客配房', { needLogin: true }), // 样例
  page('pages/mi/Customer/compent/edit', '编辑信息', { needLogin: true }), // 旧版
  page('pages/mi/Customer/cooperation/cooperation', '选择合伙人', { needLogin: true, name: 'questions', noBack: true, bottom: 150, buttons: [left('', 'back'), right('规则说明')] }), // 选择合伙人，样例
  page('pages/mi/Customer/cooperation/nextStep', '合作分边信息查询', { needLogin: true, name: 'questions', noBack: true, bottom: 150, buttons: [left('', 'back'), right('规则说明')] }), // 样例
  page('pages/mi/HotsPromotion/HotsPromotion', 'Quorvi', { needLogin: true, bar: 'custom' }), // 我的推广
  page('pages/mi/advert/advert', '广告合作'),
  page('pages/mi/advert/advertMain', '合作品牌'),
  page('pages/mi/authentication/firstStep', '实名认证', { needLogin: true, bar: 'white' }),
  page('pages/mi/authentication/step2', '验证信息', { needLogin: true, bar: 'white' }),
  page('pages/mi/authentication/step3', '人脸识别', { needLogin: true, bar: 'white' }),
  page('pages/mi/authentication/step4', '验证信息', { needLogin: true, bar: 'white' }),
  page('pages/mi/authentication/list', 'Quorvi认证'),
  page('pages/mi/authentication/qualification', '资质认证'),
  page('pages/mi/authentication/successInfo', '资质认证成功', { bar: 'white' }),
  page('pages/mi/certification/recommend_house', '推荐房源'), // 样例
  page('pages/mi/certification/certification', '机构认证', { needLogin: true, bar: 'white' }), // 旧版
  page('pages/mi/certification/index', '机构管理', { needLogin: true, bar: 'white', buttons: [right('创建机构')] }),
  page('pages/mi/certification/info', '机构认证', { needLogin: true, bar: 'white' }), // 旧版
  page('pages/mi/certification/add', '人员管理', { needLogin: true }),
  page('pages/mi/certification/lookup', '人员管理', { needLogin: true }),
  page('pages/mi/certification/personnelSearch', 'Quorvi', { bar: 'custom', typing: true }), // 搜索人员，发出邀请
  page('pages/mi/certification/publish/houseSource', 'Quorvi', { needLogin: true, bar: 'custom' }), // 房源管理，样例
  page('pages/mi/certification/publish/certification', '机构认证', { needLogin: true }), // 样例
  page('pages/mi/certification/publish/credit', '信用管理', { needLogin: true }),
  page('pages/mi/certification/publish/uncertified', '发布服务', { needLogin: true }),
  page('pages/mi/certification/publish/register', '机构注册', { needLogin: true }),
  page('pages/mi/certification/publish/audit', '发布服务', { needLogin: true }),
  page('pages/mi/certification/publish/reviewService', '发布服务', { needLogin: true }), // 样例
  page('pages/mi/certification/publish/serviceStore', '机构管理', { bar: 'white' }),
  page('pages/mi/certification/publish/addBroker', '', { bar: 'custom' }), // 添加房产经纪
  page('pages/mi/certification/publish/release', '发布服务', { needLogin: true }),
  page('pages/mi/certification/publish/releaseInfo', '发布服务', { needLogin: true }), // 样例
  page('pages/mi/certification/publish/institution', '机构注册', { needLogin: true, bar: 'custom' }),
  page('pages/mi/certification/publish/institutionInfo', '机构详情', { needLogin: true }),
  page('pages/mi/certification/publish/qBulid', '速建楼盘', { needLogin: true }),
  page('pages/mi/certification/publish/createSale', 'Quorvi', { needLogin: true, bar: 'custom' }), // 楼盘详情，编辑
  page('pages/mi/certification/publish/editSale', '楼盘编辑', { needLogin: true }),
  page('pages/mi/certification/publish/housetype', '户型录入', { needLogin: true }),
  page('pages/mi/certification/publish/buildingType', '楼栋录入', { needLogin: true }),
  page('pages/mi/certification/publish/completeSet', '配套录入', { needLogin: true }),
  page('pages/mi/certification/publish/infors', '详情信息', { needLogin: true }),
  page('pages/mi/certification/publish/editMechanismUser', '编辑机构人员'),
  page('pages/mi/collection/index', 'Quorvi', { needLogin: true, bar: 'custom' }), // 浏览收藏
  page('pages/mi/common/houseFind', 'Quorvi', { bar: 'custom' }), // dera，找房，样例
  page('pages/mi/common/createCore', '创作中心', { needLogin: true, buttons: [right('+发布')] }),
  page('pages/mi/common/houseMore', 'dera', { needLogin: true }),
  page('pages/mi/common/comment', 'Quorvi', { needLogin: true, bar: 'custom' }), // 评论管理，个人
  page('pages/mi/common/createActivity', '热门活动', { needLogin: true, bar: 'custom' }),
  page('pages/mi/common/detailedData', 'Quorvi', { needLogin: true, bar: 'custom' }), // 详细数据
  page('pages/mi/common/detailAllData', 'Quorvi', { needLogin: true, bar: 'custom' }), // 全部数据
  page('pages/mi/controlCenter/control', '控制中心', { name: 'control' }),
  page('pages/mi/faq/faq', '问题解答', { bar: 'white' }),
  page('pages/mi/focusUser/user', 'Quorvi', { needLogin: true, bar: 'custom' }), // 关注
  page('pages/mi/focusUser/fans', 'Quorvi', { needLogin: true, bar: 'custom' }), // 粉丝
  page('pages/mi/historicalFeedback/historicalFeedback', '历史反馈', { needLogin: true, bar: 'white' }),
  page('pages/mi/homePage/nocontent', ''), // 还没有内容
  page('pages/mi/homePage/mi', '资料编辑', { needLogin: true }),
  page('pages/mi/homePage/setUp', '设置'),
  page('pages/mi/homePage/privacy', '隐私设置'),
  page('pages/mi/homePage/aboutDis', '关于Quorvi'),
  page('pages/mi/homePage/privacyDetails', '', { name: 'privacyDetails' }), // 协议和政策
  page('pages/mi/homePage/fontSize', '字体大小', { buttons: [right('保存')] }),
  page('pages/mi/homePage/pushMessage', '推送消息设置'),
  page('pages/mi/homePage/safeBrowsing', '安全浏览设置'),
  page('pages/mi/homePage/aboutQVA', '关于Quorvi'),
  page('pages/mi/homePage/userFeedback', '问题反馈', { needLogin: true }),
  page('pages/mi/homePage/security', '账号和安全', { needLogin: true }),
  page('pages/mi/homePage/mineuser', '', { name: 'mineuser', bar: 'custom' }), // 我的
  page('pages/mi/homePage/dataAssistant', '数据助理', { needLogin: true }),
  page('pages/mi/homePage/feedbackList', '反馈历史', { needLogin: true }),
  page('pages/mi/homePage/Logout', '注销账号', { needLogin: true }),
  page('pages/mi/homePage/switchInstitution', 'Quorvi', { needLogin: true, bar: 'custom' }), // 切换身份
  page('pages/mi/homePage/dataAssistant2', 'Quorvi', { needLogin: true, bar: 'custom' }), // 数据助理，圈子
  page('pages/mi/homePage/cancelNotice', ''), // 注销须知
  page('pages/mi/homePage/personal', '个人信息收集清单'),
  page('pages/mi/homePage/approvalManagement/approvalManagement', 'Quorvi', { needLogin: true, bar: 'custom' }), // 审批管理
  page('pages/mi/homePage/collectChecklist/information', '个人资料'),
  page('pages/mi/homePage/collectChecklist/processInformation', '使用过程信息'),
  page('pages/mi/homePage/collectChecklist/applicationinformation', '应用信息'),
  page('pages/mi/homePage/collectChecklist/contacts', '联系人信息'),
  page('pages/mi/homePage/collectChecklist/device', '当前设备信息'),
  page('pages/mi/homePage/contractManagement/contractManagement', 'Quorvi', { needLogin: true, bar: 'custom' }), // 合同管理
  page('pages/mi/homePage/contractManagement/contract', 'Quorvi', { needLogin: true, bar: 'custom' }), // 合同详情
  page('pages/mi/homePage/finance/finance', 'Quorvi', { needLogin: true, bar: 'custom' }), // 财务管理
  page('pages/mi/homePage/fouthcontent/management', '订单管理', { needLogin: true }),
  page('pages/mi/homePage/fouthcontent/coupon', '卡券管理', { needLogin: true, bar: 'white' }),
  page('pages/mi/homePage/fouthcontent/cost', '升级会员', { needLogin: true }),
  page('pages/mi/homePage/fouthcontent/revenue', '收益中心', { needLogin: true }),
  page('pages/mi/homePage/fouthcontent/revenueMain', '明细', { needLogin: true }),
  page('pages/mi/homePage/fouthcontent/immediate', '', { needLogin: true, bar: 'custom' }), // 立即提现，样例
  page('pages/mi/homePage/fouthcontent/all', '全部', { needLogin: true, bar: 'white' }),
  page('pages/mi/homePage/fouthcontent/applet', '小程序', { needLogin: true }),
  page('pages/mi/homePage/mechanism/mechanism', '机构证件', { bar: 'black' }),
  page('pages/mi/homePage/mechanism/score', '安心分', { bar: 'white' }),
  page('pages/mi/homePage/mechanism/info/info', '人员管理'),
  page('pages/mi/homePage/mechanism/info/vipPrice', 'Quorvi'), // 机构会员
  page('pages/mi/homePage/performance/performance', 'Quorvi', { needLogin: true, bar: 'custom' }), // 业绩管理
  page('pages/mi/homePage/privacyInfos/personalInfo', '个人信息收集设置'),
  page('pages/mi/homePage/privacyInfos/personalRecommend', '个性化推荐设置'),
  page('pages/mi/homePage/regular/regular', '规范指引'),
  page('pages/mi/homePage/setups/blackList', '黑名单设置'),
  page('pages/mi/homePage/setups/moreInfos', ''), // 证照信息
  page('pages/mi/homePage/wallet/wallet', '我的钱包', { needLogin: true }),
  page('pages/mi/homePage/wallet/recordDetails', '交易详情', { needLogin: true }),
  page('pages/mi/homePage/wallet/invoice', '开具发票', { needLogin: true }),
  page('pages/mi/homePage/wallet/billList', '费用账单'),
  page('pages/mi/homePage/wallet/compents/invoiceOrder', '可开票订单'),
  page('pages/mi/homePage/wallet/invoiceTitle/invoiceTitle', '发票抬头管理'),
  page('pages/mi/homePage/wallet/invoiceTitle/titleEdit', '抬头编辑'),
  page('pages/mi/homePage/wallet/payForget/payForget', '', { bar: 'custom' }), // 验证本人身份
  page('pages/mi/homePage/wallet/payPassword/index', '密码设置', { needLogin: true, bar: 'custom', delaysNotices: true }),
  page('pages/mi/homePage/wallet/renewDetails/renewDetails', ''), // 续费详情
  page('pages/mi/homePage/wallet/withdraw/index', '提现申请', { needLogin: true, bar: 'custom' }),
  page('pages/mi/homePage/wallet/withdraw/bankInfo', '绑定银行', { needLogin: true, bar: 'custom' }),
  page('pages/mi/hotsDeatil/hotsDeatil', '推广详情'),
  page('pages/mi/information/ownHomepage', '个人主页', { bar: 'custom' }),
  page('pages/mi/information/other', '账号资料', { needLogin: true, bar: 'white', buttons: [right('举报')] }),
  page('pages/mi/information/mechanismHome', '机构主页', { bar: 'custom' }),
  page('pages/mi/information/ownCircle', '圈子列表'),
  page('pages/mi/information/ownRoom', '房源列表'),
  page('pages/mi/information/ownLink', '展厅'),
  page('pages/mi/information/preciationDetails/preciationDetails', ''), // 赞赏详情
  page('pages/mi/myDownload/myDownload2', 'Quorvi', { needLogin: true, bar: 'custom' }), // 我的下载
  page('pages/mi/myMember/member', '会员', { needLogin: true, bar: 'white' }),
  page('pages/mi/other/vifphonehone', '', { needLogin: true, bar: 'white' }), // 验证手机号
  page('pages/mi/other/vifPhoneTwo', '', { needLogin: true, bar: 'white' }), // 更换新手机号
  page('pages/mi/other/party', '', { needLogin: true }), // 绑定第三方账号
  page('pages/mi/properties/index', 'Quorvi', { needLogin: true, bar: 'custom' }), // 楼盘字典，机构
  page('pages/mi/purchaseTools/floorPolicy', 'Quorvi', { needLogin: true, bar: 'custom' }), // 楼市指数
  page('pages/mi/purchaseTools/releaseTools', 'Quorvi', { needLogin: true, bar: 'custom' }), // 发布楼市政策
  page('pages/mi/registration/register', '机构注册', { needLogin: true }),
  page('pages/mi/registration/info', '机构注册', { needLogin: true }), // 旧版
  page('pages/mi/service/service', '热线客服', { needLogin: true }),
  page('pages/mi/service/center', '客服中心', { needLogin: true }),
  page('pages/mi/service/search', '搜索', { needLogin: true, bar: 'custom', typing: true }), // 客服中心的搜索
  page('pages/mi/shop/shop', 'Quorvi', { needLogin: true, bar: 'custom' }), // vud
  page('pages/mi/userReport/userReport', '我的举报', { needLogin: true }),
  page('pages/mi/versions/versions', '版本记录'),
  page('pages/mi/versions/singleVersion', '版本记录'),
  page('pages/redact/send', '', { needLogin: true, backAsClose: true, buttons: [right('草稿箱')] }), // 发布微文
  page('pages/redact/draft', '草稿箱', { needLogin: true, buttons: [right('管理')] }),
  page('pages/redact/afflatus/index', '灵感'),
  page('pages/redact/afflatus/topics', '话题讨论'),
  page('pages/redact/afflatus/news', '创作灵感'),
  page('pages/redact/afflatus/active', '活动内容'),
  page('pages/redact/article/articleVideo', 'Quorvi', { needLogin: true }), // 发布视频
  page('pages/redact/article/articleEdit', '', { needLogin: true, name: 'articleEdit', noBack: true, buttons: [left('', 'close'), right('下一步')] }), // 写文章
  page('pages/redact/article/releaseWechat', '', { needLogin: true, noBack: true, buttons: [left('', 'close'), right('下一步')] }), // 写微文、提问、回答
  page('pages/redact/article/articleSave', '', { needLogin: true, buttons: [right('预览')] }), // 文章设置
  page('pages/redact/article/success', '', { noBack: true, buttons: [right('完成')] }), // 审核中
  page('pages/redact/article/viewVideo', '', { bar: 'black' }), // 预览视频
  page('pages/redact/askAnswer/answer', '', { needLogin: true, noBack: true, buttons: [left('', 'close'), right('发布')] }), // 写回答
  page('pages/redact/askAnswer/askAnswer', '问答广场', { bar: 'custom' }), // 样例
  page('pages/redact/askAnswer/replyList', 'Quorvi', { needLogin: true }), // 问题和它的回答，样例
  page('pages/redact/askAnswer/answerDetails', 'Quorvi', { needLogin: true }), // 回答详情，样例
  page('pages/redact/tags/createTag', '创建合集'),
  page('pages/redact/tags/tagNews', 'Quorvi', { bar: 'custom' }), // 合集
  page('pages/redact/tags/tagList', '全部合集', { needLogin: true }),
  page('pages/topic/topic', '问道'),
  page('pages/topic/details', '发布讨论'),
  page('pages/topic/discuss', 'Quorvi', { needLogin: true, bar: 'custom' }), // 写讨论
  page('pages/topic/topicNews', ''), // 话题
  page('pages/video/index', '', { bar: 'black', buttons: [right('举报')] }), // 视频播放，样例
  page('pages/video/reward', '赞赏'),
  page('pages/video/videoPay', '付费观看'),
  page('pages/video/css3/index', '视频', { bar: 'custom' }),
  page('pages/video/listLook/index/index', '视频', { bar: 'none' }),
  page('pages/video/listLook/nvueSwiper/nvueSwiper', 'Quorvi', { bar: 'none' }), // 视频流，来自分享链接
  page('pages/video/subnvue/reward', '赞赏', { needLogin: true }),
  page('pages/webview/webview', '', { buttons: [right('')] }), // 网页
  page('pages/upgrade/popup', '', { bar: 'none', transparent: true, noScroll: true }), // 发现新版本
]
