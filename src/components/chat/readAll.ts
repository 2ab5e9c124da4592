import { modal } from '@/platform/dialogs'

export const confirmReadAll = async () => (await modal({ content: '确定将所有消息标记为已读吗？' })).confirm
