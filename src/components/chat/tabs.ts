export const messageTabs = { chats: 0, mentions: 1, activity: 2, pushed: 3, notices: 4 }
