/** When each user last left an agency or a circle, or was removed from it. Invitations from before that time no longer
 *  let the user in. */
const departures = new Map<string, number>()

type Place = `${'agency' | 'circle'} ${number}`

export const noteDeparture = (uid: number, from: Place): void => void departures.set(`${uid} ${from}`, Date.now())

export const hasLeftSince = ({ id }: { id: number }, from: Place, time: number): boolean =>
  (departures.get(`${id} ${from}`) ?? 0) >= time
