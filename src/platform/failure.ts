/** The usual error of this folder's functions. */
export class PlatformError extends Error {
  constructor(
    readonly errMsg: string,
    readonly code = 0,
    readonly userText?: string,
  ) {
    super(userText ?? errMsg)
  }
}

export const NO_CONNECTION = '网络连接失败，请稍后再试'

/** No usable answer came. The server may still have done what was asked. */
export class NoAnswer extends PlatformError {
  constructor(operation: string, reason: string, code = 1) {
    super(`${operation}:fail ${reason}`, code, NO_CONNECTION)
  }
}

/** Callers recognise this error by `isCancel`, and show no message. */
export const cancelled = (operation: string) => new PlatformError(`${operation}:fail cancel`, -1)

export const isCancel = (failure: unknown) =>
  /cancel|用户取消/.test((failure as PlatformError | undefined)?.errMsg ?? '')

/** Logs an error in the code. A refusal by the server is no `Error`, and a lost connection is a `PlatformError`. */
export function logBug(failure: unknown): void {
  if (failure instanceof Error && !(failure instanceof PlatformError)) console.error(failure)
}
