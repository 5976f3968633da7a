import type { RequestOptions } from './min-request'

/** For what nobody has asked for, such as the blocks of a page, or what its caller tells in its own way: no toast. */
export const quietly: RequestOptions = { hideErrorMessage: true }

let isQuiet = false
export const isAskedQuietly = () => isQuiet
/** The same for whatever `ask` asks first, without knowing how it is asked. */
export function askQuietly<Answer>(ask: () => Answer): Answer {
  const wasQuiet = isQuiet
  isQuiet = true
  try {
    return ask()
  } finally {
    isQuiet = wasQuiet
  }
}
