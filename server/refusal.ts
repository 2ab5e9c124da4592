import type { Bag } from '../src/api/endpoint'

/** Ends a call with a status and a message for the user. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly extra: Bag = {},
  ) {
    super(message)
  }
}
export function refuse(status: number, message: string, extra?: Bag): never {
  throw new Refusal(status, message, extra)
}
