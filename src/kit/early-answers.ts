import { requestFromPhone, type PhoneReply } from './phone-request'
import { Capacitor } from './shell'

type Reply = Response | PhoneReply

/**
 * Responses to requests that a script in index.html has sent while the app's own script was still loading, by address.
 * This lets the home page appear earlier. Both scripts share the responses through `window`.
 */
const answers = ((window as { earlyAnswers?: Map<string, Promise<Reply>> }).earlyAnswers ??= new Map())

function keyOf(address: string) {
  const url = new URL(address, location.href)
  url.searchParams.sort()
  return url.href
}

/**
 * Sends a request before the app's own script is loaded. Resolves with the response's data, or with `undefined` if the
 * request fails. `takeEarlyAnswer` passes the error on.
 */
export async function askEarly(url: string, cookie?: string): Promise<any> {
  const answer: Promise<Reply> = Capacitor.isNativePlatform()
    ? requestFromPhone({ url, header: cookie ? { cookie } : {} })
    : fetch(url, { credentials: cookie ? 'same-origin' : 'omit' })
  answers.set(keyOf(url), answer)
  setTimeout(() => answers.delete(keyOf(url)), 10_000) // later requests need newer data
  try {
    const reply = await answer
    return reply instanceof Response ? await reply.clone().json() : reply.data
  } catch {
    return undefined
  }
}

/**
 * Returns the early response for an address, if there is any. Each response is handed out once. It is a `PhoneReply` on
 * phones, and a `Response` in browsers.
 */
export function takeEarlyAnswer<Kind extends Reply>(address: string): Promise<Kind> | undefined {
  const answer = answers.get(keyOf(address))
  answers.delete(keyOf(address))
  return answer as Promise<Kind> | undefined
}
