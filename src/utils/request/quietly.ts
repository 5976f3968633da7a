import type { RequestOptions } from './min-request'

/** For what nobody has asked for, such as the blocks of a page, or what its caller tells in its own way: no toast. */
export const quietly: RequestOptions = { hideErrorMessage: true }
