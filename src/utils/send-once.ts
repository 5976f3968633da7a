import type { ServerReply } from './request/min-request'

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Also a refusal, which has a code at least, where a gateway's own page has none. */
const isAnswer = (error: unknown) => !(error instanceof Error) && (error as Partial<ServerReply> | null)?.code != null

/** Asks again while the line is bad. */
async function askOften<Result>(ask: () => Promise<Result>): Promise<Result> {
  for (const wait of [0, 1000]) {
    await pause(wait)
    try {
      return await ask()
    } catch {}
  }
  await pause(3000)
  return ask()
}

/**
 * Sends what must not happen twice. When the answer gets lost, `find` asks the server what has come of it, and answers
 * with nothing if the request hasn't arrived; without it the same is sent again, as is right for what only changes a
 * record. Until the server has told, a second tap only asks again.
 */
export function sendOnce() {
  let isUnknown = false
  return async <Result, Found = Result>(
    send: () => Promise<Result>,
    find: () => Promise<Result | Found | false | null | undefined> = send,
  ): Promise<Result | Found> => {
    async function look() {
      const found = await askOften(find)
      isUnknown = false
      return found
    }
    const earlier = isUnknown && (await look())
    if (earlier) return earlier
    try {
      return await send()
    } catch (error) {
      if (isAnswer(error)) throw error
      isUnknown = true
      const found = await look().catch(() => undefined)
      if (found) return found
      throw error
    }
  }
}
