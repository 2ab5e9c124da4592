import { settings } from '@/settings'

/** The emoji that the panel of private chats offers. */
export const emojiCodes = [
  ...'😀😁😂😃😄😅😆😇😉😊😋😌😍😎😏😘😚😛😜😝😐😑😒😓',
  ...'😔😕😖😞😟😠😡😢😣😥😨😩😪😫😭😮😯😰😱😲😳😵😶😷',
  ...'👍👎👌👏🙏💪👋👀🌹💖💔🎉🎁💰🏠🏡🏢🔑🚇🚗📍📞📷☕',
].map((text) => ({ text }))

/** The emoji of chats on the IM cloud: the code in the text, and the picture that is shown for it. */
export const emojiMap: Record<string, string> = Object.fromEntries(
  ['么么哒', '乒乓', '便便', '信封', '偷笑', '傲慢'].map((name, at) => [
    `[${name}]`,
    `${settings.emojiBase}emoji_${at + 3}@2x.png`,
  ]),
)
