/** The footer texts of the news feeds, for `PagedRows`. */
export const feedFooter = { idleText: '轻轻上拉', moreText: '努力加载中', endText: '实在没有了' }
