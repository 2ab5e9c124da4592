import { bus } from './bus'

/** The screen with the browser's permission states. */
export const openPermissionSettings = (): void => bus.emit('platformPermissions')
