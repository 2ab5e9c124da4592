import { settings } from '@/settings'

/** What the emoji panel of the chat offers. */
export const emojiCodes = [
  ...'😀😁😂😃😄😅😆😇😉😊😋😌😍😎😏😘😚😛😜😝😐😑😒😓',
  ...'😔😕😖😞😟😠😡😢😣😥😨😩😪😫😭😮😯😰😱😲😳😵😶😷',
  ...'👍👎👌👏🙏💪👋👀🌹💖💔🎉🎁💰🏠🏡🏢🔑🚇🚗📍📞📷☕',
].map((text) => ({ text }))

/** The emoji of the hosted chats travel as codes, and show as pictures. */
export const emojiMap: Record<string, string> = Object.fromEntries(
  ['么么哒', '乒乓', '便便', '信封', '偷笑', '傲慢'].map((name, at) => [
    `[${name}]`,
    `${settings.emojiBase}emoji_${at + 3}@2x.png`,
  ]),
)
