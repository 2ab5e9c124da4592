/** The `status` of `PullIndicator`. */
export const pullState = { idle: 0, pulling: 1, release: 2, refreshing: 3 } as const
