/** The agency that a page shows, with its members. */
import { computed, ref, shallowRef } from 'vue'
import { mechanisminfo, mechanismUserList } from '@/api/user'
import { switchToPerson } from '@/composables/account/identity'
import { actingAgency, isOwnId } from '@/composables/account/self'
import { useLoad } from '@/composables/load'
import type { Agency, AgencyMember, MemberRole } from '@/model/user'
import { pushMessages } from '@/platform/push'

export const NO_AGENCY = '未查询到该机构信息~'

export type ShownAgency = ReturnType<typeof useAgency>

export const actsFor = (agency?: Pick<Agency, 'uuid'>): boolean =>
  !!agency && actingAgency()?.mechanism_uuid === agency.uuid

/** For a user who has left or closed the agency. */
export const dropIdentity = async (agency: Pick<Agency, 'uuid'>): Promise<unknown> =>
  actsFor(agency) && switchToPerson()

export function useAgency(id: string | undefined) {
  const load = useLoad(() => id && mechanisminfo({ mechanism: id }), {
    everyShow: true,
    empty: ({ data }) => !data?.uuid,
  })
  // Somebody may have accepted an invitation.
  pushMessages.onMessage(() => load.reload())
  const members = computed(() => load.data.value?.all_user ?? [])
  return {
    load,
    members,
    withRole: (wanted: MemberRole) => members.value.filter(({ role }) => role === wanted),
    labelOf: (role?: string) => load.data.value?.role?.[role as MemberRole] ?? '',
    /** The viewer's role in this agency. Undefined unless the viewer acts for it. */
    role: computed(() =>
      actsFor(load.data.value?.data) ? members.value.find(({ user }) => isOwnId(user.id))?.role : undefined,
    ),
  }
}

type MemberKeys = Pick<AgencyMember, 'uuid'> & { mechanism?: Pick<Agency, 'uuid'> }
export async function readMember({ uuid, mechanism }: MemberKeys): Promise<AgencyMember | undefined> {
  const { data } = await mechanismUserList({ mechanism: mechanism!.uuid })
  return data.find((one) => one.uuid === uuid)
}

/** `edited` stays set when the form closes, since the form still shows the member while sliding out. */
export function useMemberEdit() {
  const edited = shallowRef<AgencyMember>()
  const editing = ref(false)
  function edit(member: AgencyMember) {
    edited.value = member
    editing.value = true
  }
  return { edited, editing, edit }
}
