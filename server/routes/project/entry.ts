/** Answers the forms for a project's data: basics and details, buildings, house types and facilities. */
import * as room from '../../../src/api/room'
import * as user from '../../../src/api/user'
import { plotRatio } from '../../../src/model/houseDetails'
import { projectStatus, type Building, type Facility, type HouseType, type PlotInfo } from '../../../src/model/project'
import {
  buildingFields,
  entriesOf,
  facilityType,
  facilityTypes,
  infoFields,
  lifeFields,
  orientations,
  parkingRatio,
  photoFields,
} from '../../../src/model/projectFacts'
import { changesOf } from '../../../src/utils/changesOf'
import { answer, refuse, type Ask } from '../../answers'
import { addEstate, estates } from '../../data/projects'
import { mayRead } from '../../data/projectRights'
import { nextPartId, type Estate } from '../../data/projectTypes'
import { same, stamp } from '../../data/seed'
import { roomKinds } from '../../data/roomTypes'
import {
  checked,
  each,
  list,
  nameText,
  number,
  oneOf,
  record,
  text,
  textOrNumber,
  textOrTexts,
  textUpTo,
  type Field,
} from '../../fields'
import { actingAgency, demandStillMember } from '../../identity'
import { done, ok } from '../../lists'
import { editableEstate } from './access'

const named = (message: string): Field<string> => checked((value) => nameText(value).trim(), Boolean, message)
const keys = checked(
  (value) => entriesOf(textOrTexts(value)),
  ({ length }) => length <= 100,
)

// Basics and details

const basicsOf = record({
  LRLX: oneOf('住宅', '商铺', '写字楼'),
  LPMC: named('请输入楼盘名称'),
  ...each(text, 'LPBC', 'SSCQ', 'SSSQ', 'XZDZ', 'XQ_SP_image'),
  ...each(number, 'ZLDS', 'ZHS', 'lat', 'lng'),
  ...each(keys, ...photoFields, 'XQ_SP'),
})
/** A percentage without its sign. */
const percentage: Field<string> = (value) => text(value).replace(/[%％]/g, '').trim()
const infoOf = record({ ...each(textOrNumber, ...infoFields), XQSS: keys, LHL: percentage })
const lifeOf = record(each(textOrNumber, ...lifeFields))

type Basics = ReturnType<typeof basicsOf>

function namesake(ask: Ask, basics: Basics, one?: Estate) {
  const { LPMC, SSCQ } = { ...one, ...basics }
  if (one && one.LPMC === LPMC && one.SSCQ === SSCQ) return undefined
  return estates.find(
    (other) => other !== one && other.LPMC === LPMC && (!SSCQ || other.SSCQ === SSCQ) && mayRead(other, ask.me),
  )
}

/** Stores some facts under a second name, since pages read different names. Also calculates the number of parking
 *  spaces. Calculates the plot ratio and the parking ratio only if they are empty. */
function keepInStep(one: Estate) {
  const { info } = one
  if (!info) return
  Object.assign(info, { ZHS: one.ZHS, LDSL: one.ZLDS, ZJZMJ: info.JJMJ })
  info.GHCW = Number(info.DSCWS ?? 0) + Number(info.DXCWS ?? 0) || undefined
  info.RJL ||= plotRatio(info)
  info.CWPB ||= parkingRatio(info, one.ZHS)
  if (info.KFQY) one.KFS = one.KFQY = String(info.KFQY)
}

function saveBasics(one: Estate, basics: Basics) {
  const [door] = entriesOf(one.XQ_DMZP)
  if (one.info && basics.ZHS && basics.ZHS !== one.ZHS) one.info.CWPB = ''
  // A new video doesn't keep the cover of the old one.
  const staleCover = basics.XQ_SP && String(basics.XQ_SP) !== String(entriesOf(one.XQ_SP)) && one.XQ_SP_image
  Object.assign(one, basics)
  if (one.XQ_SP_image === staleCover) one.XQ_SP_image = ''
  one.LPDZ = one.XZDZ
  if (!one.LPFM || one.LPFM === door) one.LPFM = photoFields.flatMap((name) => entriesOf(one[name]))[0]
  keepInStep(one)
}

const merged = (old: PlotInfo | undefined, sent: PlotInfo): PlotInfo | undefined =>
  old || Object.values(sent).some((value) => String(value))
    ? { ...old, ...sent, id: old?.id ?? nextPartId() }
    : undefined

function saveDetails(one: Estate, info: PlotInfo, life: PlotInfo) {
  one.info = merged(one.info, info)
  one.life = merged(one.life, life)
  keepInStep(one)
}

/** Simulates the review. */
function submit(one: Estate) {
  one.status = projectStatus.inReview
  setTimeout(() => one.status === projectStatus.inReview && (one.status = projectStatus.published), 60_000).unref()
}

const FIGURES = ['ZDMJ', 'JJMJ', 'DSCWS', 'DXCWS', 'ZHS']

answer(room.secondHouseBasicAdd, (ask) => {
  const me = ask.user()
  demandStillMember(ask)
  const old = ask.text('id') ? editableEstate(ask, ask.text('id')) : undefined
  // The forms for this operation don't let the user enter the plot ratio and the parking ratio, but may send their old
  // values. These are ignored.
  const { RJL: _plot, CWPB: _parking, ...changes } = changesOf(ask.arg, { ...old, ...old?.info, ...old?.life })
  const [basics, info, life] = [basicsOf(changes), infoOf(changes), lifeOf(changes)]
  const LPMC = basics.LPMC ?? old?.LPMC ?? refuse(422, '请输入楼盘名称')
  const repeated = namesake(ask, basics, old)
  if (repeated) return ok({ id: repeated.id, is_repeat: true })

  const one = old ?? addEstate({ LPMC, status: projectStatus.draft }, me.id, actingAgency(ask))
  saveBasics(one, basics)
  saveDetails(one, { ...info, ...(FIGURES.some((name) => name in changes) && { RJL: '', CWPB: '' }) }, life)
  if (ask.number('is_submit') && one.status === projectStatus.draft) submit(one)
  return ok({ id: one.id, is_repeat: false })
})

answer(user.editProject, (ask: Ask) => {
  const one = editableEstate(ask, ask.text('id'))
  const basics = basicsOf(ask.arg)
  if (namesake(ask, basics, one)) refuse(422, '该楼盘已存在')
  saveBasics(one, basics)
  return done
})

for (const operation of [room.secondHouseInfoAdd, room.secondHouseInfoEdit])
  answer(operation, (ask: Ask) => {
    saveDetails(editableEstate(ask, ask.text('id')), infoOf(ask.arg.info ?? {}), lifeOf(ask.arg.life ?? {}))
    return done
  })

// Buildings and house types

const buildingOf = record({
  ...each(textOrNumber, ...buildingFields),
  LDMC: named('请输入楼栋名称'),
  // The special floors as JSON.
  TSLC: textUpTo(10_000),
})

/** Copies some facts of a building to the field names that other pages read. `LDH` is the building's number: the name
 *  `LDMC` without an ending such as "号楼". */
function sentBuilding(ask: Ask, old?: Building): Building {
  const sent = { ...old, ...buildingOf(ask.arg.room ?? {}) } as Partial<Building>
  const { LDMC = refuse(422, '请输入楼栋名称'), LCDS, DYH, SH } = sent
  return { ...sent, LDMC, LDH: LDMC.replace(/(?<=.)[号楼栋幢座#]+$/, ''), CS: LCDS, DY: DYH, HS: SH }
}

const typeFields = record({
  ...each(text, 'HX', 'CX', 'HXT', 'name', 'toward', 'img'),
  ...each(textOrNumber, 'id', 'MJ', 'price', 'area'),
})

/** A house type has most facts under several names, since forms and pages use different ones. */
function typeOf(value: unknown): HouseType {
  const sent = typeFields(value)
  const HX = sent.HX || sent.name || refuse(422, '请选择户型')
  const MJ = sent.MJ || sent.area || refuse(422, '请输入面积')
  const [CX, HXT] = [sent.CX ?? sent.toward, sent.HXT ?? sent.img]
  const CKZJ = Math.round((Number(sent.price) * Number(MJ)) / 10_000) || undefined
  const sales = { HXMC: HX.match(/\d+/g)?.join('-'), HXPMT: HXT, CKZJ }
  return { ...sent, HX, MJ, CX, HXT, name: sent.name || HX, area: MJ, toward: CX, img: HXT, ...sales }
}
const typesOf = (ask: Ask) => list(typeOf)(ask.arg.house ?? [])

/** No form changes stored house types. */
function addTypes(one: Estate, types: HouseType[], building?: Building) {
  for (const type of types)
    if (!type.id || !one.house_type.some(({ id }) => same(id, type.id)))
      one.house_type.push({ ...type, id: nextPartId(), with_building: building?.id, updated_at: stamp() })
}

const needBuilding = (one: Estate, id: string) =>
  one.building.find((building) => same(building.id, id)) ?? refuse(404, '楼栋不存在')

answer(room.buildingType, (ask: Ask) => {
  const one = editableEstate(ask, ask.text('project'))
  const [building, types] = [{ ...sentBuilding(ask), id: nextPartId(), with_room: one.id }, typesOf(ask)]
  one.building.push(building)
  addTypes(one, types, building)
  return done
})
answer(room.buildingEdit, (ask: Ask) => {
  const one = editableEstate(ask, ask.text('project'))
  const [building, types] = [needBuilding(one, ask.text('building')), typesOf(ask)]
  addTypes(one, types, Object.assign(building, sentBuilding(ask, building)))
  return done
})
answer(room.buildingHouseTypeAdd, (ask: Ask) => {
  const one = editableEstate(ask, ask.text('project'))
  const building = needBuilding(one, ask.text('building'))
  addTypes(one, typesOf(ask), building)
  return { message: 'success', house: one.house_type.filter(({ with_building }) => with_building === building.id) }
})
answer(user.projectHouse_type, (ask: Ask) => {
  // The `id` in this call is the project's.
  addTypes(editableEstate(ask, ask.text('id')), [{ ...typeOf(ask.arg), id: undefined }])
  return done
})

// Facilities

const facilityFields = record({ ...each(text, 'id', 'type', 'name', 'XXDZ'), ...each(number, 'lng', 'lat') })

/** A stored facility may keep a type that the form doesn't offer for new ones. */
function facilityOf(value: unknown, stored: Facility[]): Facility {
  const sent = facilityFields(value)
  const old = stored.find((one) => same(one.id, sent.id))
  const { id, type, name, XXDZ, ...place } = { type: '', name: '', ...old, ...sent }
  const [lng, lat] = [Number(place.lng), Number(place.lat)]
  if (!name.trim()) refuse(422, '请输入配套名称')
  if ((!old || facilityType(old.type) !== facilityType(type)) && !facilityTypes.includes(type))
    refuse(422, '请选择类型')
  if (!lng || !lat || Math.abs(lng) > 180 || Math.abs(lat) > 90) return refuse(422, '请选择详细地址')
  return { id, type, name: name.trim(), XXDZ, lng, lat }
}
const facilitiesOf = (ask: Ask, stored: Facility[] = []) =>
  list((value) => facilityOf(value, stored))(ask.arg.matching ?? [])

answer([room.completeType, user.projectMatching], (ask: Ask) => {
  const one = editableEstate(ask, ask.text('project'))
  for (const place of facilitiesOf(ask)) one.matching.push({ ...place, id: nextPartId() })
  return done
})
answer(room.completeTypeEdit, (ask: Ask) => {
  const one = editableEstate(ask, ask.text('project'))
  for (const place of facilitiesOf(ask, one.matching)) {
    const old = one.matching.find(({ id }) => same(id, place.id)) ?? refuse(404, '配套不存在')
    Object.assign(old, place, { id: old.id })
  }
  return done
})

answer(user.house_typeCreate, () => ok(orientations))
answer(user.detailCreate, () =>
  ok({ LRLX: [...roomKinds], XSZT: ['待售', '在售', '售罄', '尾盘'], matching: facilityTypes }),
)
