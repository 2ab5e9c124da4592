/** Samples for the IM cloud: groups, and a demo account. Users can log in with this account on `pages/IM/login/login`.
 *  By default the back end makes up the password, and shows it in the terminal. */
export const directoryUser = { uuid: '200', name: '测试用户', avatar: '/static/quorvi/avatar.svg' }

const directoryGroups = [
  ['group-453d-e76e-fe17-42000d4aafdc', '小程序交流群'],
  ['group-77f8-6b4e-2249-d82cb0068bf3', '前端技术交流群'],
  ['group-3e89-7009-3785-a7dccc55add5', '即时通讯交流群'],
].map(([uuid, name]) => ({ uuid: uuid!, name, avatar: '/static/quorvi/logo.svg', userList: ['80', '81', '83', '84'] }))

export const findUserById = (uuid: string) => (uuid === directoryUser.uuid ? { ...directoryUser } : undefined)

export const findGroups = ({ uuid }: { uuid: string | number }) =>
  directoryGroups.filter(({ userList }) => userList.includes(String(uuid)))

export const findGroupById = (uuid: string) => directoryGroups.find((group) => group.uuid === uuid)

export const findGroupMembers = (uuid: string) =>
  Object.fromEntries(
    (findGroupById(uuid)?.userList ?? []).flatMap((id) => findUserById(id) ?? []).map((one) => [one.uuid, one]),
  )

export const findFriends = ({ uuid }: { uuid: string | number }) =>
  uuid === directoryUser.uuid ? [] : [{ ...directoryUser }]
