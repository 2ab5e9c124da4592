/** The picture emoji, in pages of three rows of eight. */
const names = [
  '微笑 生气 坏笑 难受 困 偷看 难过 斜眼 委屈 害羞 裂开 偷笑 痛苦 白眼 鬼脸 哇哇哭 笑嘻嘻 盯着你 啊哈 吃瓜 哦吼 哭死 打脸 疑问',
  '发呆 憨笑 无语 思考 尴尬 色 亲亲 得意 笑哭 流汗 惊恐 睡觉 闭嘴 嘘 晕 吐 口罩 发烧 好热 好冷 哈欠 调皮 眨眼 馋',
  '天使 抱抱 崇拜 发财 庆祝 学霸 哼 脸红 敬礼 融化 恶魔 骷髅 幽灵 小丑 狗头 猪头 捂脸 笑嘻嘻 赞 踩 鼓掌 握手 胜利 好的',
  '合十 加油 再见 爱心 心碎 玫瑰 凋谢 太阳 月亮 火 礼物 红包 蛋糕 咖啡 啤酒 礼花 房子 钥匙 钱袋 灯泡 满分 炸弹 菜刀',
]
/**
 * Every page but the last must have exactly this many names, or the file numbers of the following
 * pages would shift.
 */
const PAGE = 24

export const EMOJI_FOLDER = '/static/emoji/'

/**
 * Files are numbered from 1 across the pages: 发呆, first on the second page, is 1 * 24 + 0 + 1, so
 * 25.png. Inserting a name renumbers all later ones.
 */
export const emojiList = names.map((page, at) =>
  page.split(' ').map((name, place) => ({ file: `${at * PAGE + place + 1}.png`, name: `[${name}]` })),
)
