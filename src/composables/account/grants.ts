import { shallowRef } from 'vue'
import { onShow } from '@/platform/pages'
import { permissions, type Grant, type Permission } from '@/platform/permissions'

/** Tells which permissions the phone grants. */
export function useGrants(): (permission: Permission) => boolean {
  const grants = shallowRef<Record<Permission, Grant>>()
  onShow(async () => (grants.value = await permissions()))
  return (permission) => grants.value?.[permission] === 'authorized'
}
