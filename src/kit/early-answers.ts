import { requestFromPhone, type PhoneReply } from './phone-request'
import { Capacitor } from './shell'

type Reply = Response | PhoneReply

/** Answers that the HTML asked for before the app's script was there, by address. Script and HTML share them in the window. */
const answers = ((window as { earlyAnswers?: Map<string, Promise<Reply>> }).earlyAnswers ??= new Map())

function keyOf(address: string) {
  const url = new URL(address, location.href)
  url.searchParams.sort()
  return url.href
}

/** Resolves with what the answer says, and with nothing when it fails: that is told to whoever takes the answer over. */
export async function askEarly(url: string, cookie?: string): Promise<any> {
  const answer: Promise<Reply> = Capacitor.isNativePlatform()
    ? requestFromPhone({ url, header: cookie ? { cookie } : {} })
    : fetch(url, { credentials: cookie ? 'same-origin' : 'omit' })
  answers.set(keyOf(url), answer)
  setTimeout(() => answers.delete(keyOf(url)), 10_000) // whoever asks later wants news
  try {
    const reply = await answer
    return reply instanceof Response ? await reply.clone().json() : reply.data
  } catch {
    return undefined
  }
}

/** Each is given out once, in the kind that the asking road brings. */
export function takeEarlyAnswer<Kind extends Reply>(address: string): Promise<Kind> | undefined {
  const answer = answers.get(keyOf(address))
  answers.delete(keyOf(address))
  return answer as Promise<Kind> | undefined
}
