/** When users last left an agency or a circle, or were removed. Earlier invitations to it no longer work for them. */
const departures = new Map<string, number>()

type Place = `${'agency' | 'circle'} ${number}`

export const noteDeparture = (uid: number, from: Place): void => void departures.set(`${uid} ${from}`, Date.now())

export const hasLeftSince = ({ id }: { id: number }, from: Place, time: number): boolean =>
  (departures.get(`${id} ${from}`) ?? 0) >= time
