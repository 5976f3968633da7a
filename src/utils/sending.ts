import { PhoneError } from '@/kit/failure'
import { isOffline } from '@/kit/network'
import { titleOf, type PageName } from '@/kit/pages'
import { hasLoginEnded, isRefusal, noteFailure } from './failures'
import { minCache } from './min-cache'
import { pause } from './pause'
import { minRequest, type ServerReply } from './request/min-request'
import { currentSender, digest, isSameSender, mindSender, type Sender } from './sender'

interface Deed {
  name: string
  by: Sender
}
/** What was sent, and nobody knows yet whether it has arrived. */
export interface Unsettled extends Deed {
  before?: unknown
  content?: string
  place?: PageName
}

/**
 * A question may hold up a second try, never a first: whatever else can't be had, a tap does its thing when the service
 * behind it works. These are the rules:
 *
 * - Before anything is sent, `before` takes a picture by which a lost answer can be told. Without it the same is sent.
 * - After a lost answer `find` tells what has come of it. Nothing: it may still be on its way, so that the next try asks
 *   first. As long as nothing gets through, nothing more is sent.
 * - When there is no picture, or the server can't tell, the shopper reads that nobody knows, and where to look. From then
 *   on they decide: the next tap sends. The same holds for what they have seen by themselves.
 * - What else is sent under the same name meanwhile waits only where it must, and blurs the pictures of both.
 */
interface Sending<Result, Before, Found> {
  /**
   * What is done, and to what: "comment 812". Until it is known what came of the last try, nothing else is sent under this
   * name, from whichever page, also after a restart of the app.
   */
  name: string
  /** What is sent, where another content is another thing: a second text after a lost first one is sent as well. */
  content?: unknown
  /** What `find` compares with, such as the ids that are there already. What names itself needs none. */
  before?: () => Promise<Before>
  send: () => Promise<Result>
  /** Asks the server what has come of it. Nothing: it hasn't arrived. */
  find: (before: Before) => Promise<Result | Found | false | null | undefined>
  /** Whether an answer tells what its page goes on with, such as an id: after a bare yes that is found, too. */
  isWhole?: (result: Result) => unknown
  /** The page that shows what has come of it, unless it is the one on screen. */
  place?: PageName
  /**
   * For what would do harm if it happened twice, such as a payout: nothing is sent until every question is answered. Who
   * has read that `before` is refused sends without it by the next tap, unless an earlier try is still unknown.
   */
  waits?: boolean
  /**
   * What must not come on top of an earlier one that the shopper knows nothing of: when that one turns out to have arrived,
   * and wasn't just the same `content`, they are told so in these words, and nothing is sent.
   */
  earlier?: string
}

/** In ms. A line that swallows everything must not keep the shopper waiting for minutes. */
const longestSearch = 15_000
/** In ms: how long a first try is held up. */
const longestWait = 2000

const within = <Answer>(ms: number, answer: Promise<Answer>) =>
  Promise.race([answer, pause(ms).then(() => Promise.reject(new PhoneError('sending:fail timeout')))])

/** One service may hang while the others answer. Any answer will do, also that there is no such page. */
const isReachable = () =>
  within(longestWait, minRequest.get('/', {})).then(
    () => true,
    (error) => !(error instanceof PhoneError),
  )

/**
 * For what may already have been done: rejects with a `PhoneError` only while nothing gets through. A service that hangs
 * can't tell, like one that has broken down.
 */
export async function waitFor<Answer>(answer: Promise<Answer>): Promise<Answer> {
  try {
    return await within(longestSearch, answer)
  } catch (error) {
    const hangs = error instanceof PhoneError && error.errMsg.endsWith('timeout')
    throw hangs && (await isReachable()) ? {} : error
  }
}

/** What is good to know beside a deed. Its failure is nobody's concern: it then answers nothing. */
export const askInTime = <Answer>(ask: () => Promise<Answer>, longest = longestWait): Promise<Answer | undefined> =>
  within(longest, ask()).catch(() => undefined)

/** Asks again while the line is bad. */
async function askOften<Result>(by: Sender, ask: () => Promise<Result>): Promise<Result> {
  const end = Date.now() + longestSearch
  for (let wait = 0; ; wait = 3 * wait || 1000) {
    await pause(wait)
    mindSender(by)
    try {
      return await ask()
    } catch (error) {
      if (isRefusal(error) || wait > 1000 || Date.now() > end) throw error
    }
  }
}

/**
 * Sends what the server takes twice without harm, since it only sets something or knows it again: after a lost answer the
 * same is sent again.
 */
export async function sendAgain<Result>(send: () => Promise<Result>): Promise<Result> {
  const by = currentSender()
  try {
    return await send()
  } catch (error) {
    if (isRefusal(error)) throw error
    return askOften(by, send)
  }
}

/** `minRequest.post` for such calls. */
export const postAgain: typeof minRequest.post = (url, data, options) =>
  sendAgain(() => minRequest.post(url, data, options))

const digestOf = (content: unknown) => (content ? digest(JSON.stringify(content)) : undefined)

const deedNamed = (name: string): Deed => ({ name: digest(name), by: currentSender() })
const isSameDeed = (one: Deed, other: Deed) => one.name === other.name && isSameSender(one.by, other.by)

const notes = () => minCache.get('unsettledDeeds') ?? []
const noted = (deed: Deed) => notes().find((one) => isSameDeed(one, deed))
function note(deed: Deed, entry?: Omit<Unsettled, keyof Deed>) {
  const others = notes().filter((one) => !isSameDeed(one, deed))
  minCache.set('unsettledDeeds', entry ? [...others, { name: deed.name, by: deed.by, ...entry }] : others)
}

/** The shopper has seen by themselves what has come of it. */
export function forgetShownOn(page: string) {
  const by = currentSender()
  for (const one of notes()) if (one.place === page && isSameSender(one.by, by) && !besides(one).length) note(one)
}

interface Proven<Result> {
  /** What is done: "login". */
  name: string
  /** What proves it, with all that goes along. */
  proof: unknown
  send: () => Promise<Result>
  /** Tells what has come of the first try, where the server knows. */
  find?: () => Promise<Result | undefined>
  /** What the shopper can do when nobody knows; else they read the server's own words. */
  spent?: string
}

/**
 * Sends what a code or a ticket proves, which counts once: after a lost answer the same is sent again, by the next tap as
 * well. When that is refused, the first has used the proof up.
 */
export async function sendProven<Result>({ name, proof, send, find, spent }: Proven<Result>): Promise<Result> {
  const [own, content] = [deedNamed(name), digestOf(proof)]
  const noteLoss = (error: unknown) => {
    if (!isRefusal(error)) note(own, { content })
    throw error
  }
  try {
    const result = await sendAgain(() => send().catch(noteLoss))
    note(own)
    return result
  } catch (error) {
    if (!isRefusal(error) || noted(own)?.content !== content) throw error
    mindSender(own.by)
    const found = await find?.().catch((failure) => {
      if (failure instanceof PhoneError) throw failure
    })
    note(own)
    if (found) return found
    throw spent ? refusal(unknownCode, spent) : error
  }
}

const [earlierCode, unknownCode] = ['earlier', 'unknown']
const refusal = (code: string, message: string): Partial<ServerReply> => ({ code, message })

/** What was sent before has arrived, and the shopper knows it by now. */
export const isEarlier = (error: unknown) => (error as Partial<ServerReply> | null)?.code === earlierCode
/** Nobody knows whether it has arrived, and the shopper has read where to look. */
export const isUnknown = (error: unknown) => (error as Partial<ServerReply> | null)?.code === unknownCode

function unknown(place?: PageName) {
  const title = place && titleOf(place)
  return refusal(unknownCode, `没有收到结果，请${title ? `到“${title}”` : '重新进入本页'}查看`)
}

interface Try extends Deed {
  content?: string
  outcome?: Promise<unknown>
  /** Something else was on its way at the same time: what is new afterwards may have come of either. */
  isBlurred?: boolean
}

const onTheirWay = new Set<Try>()
const besides = (deed: Deed) => [...onTheirWay].filter((one) => isSameDeed(one, deed))

/**
 * Sends what must not happen twice. When the answer gets lost, the server is asked what has come of it, and what it has
 * found is the answer. Stands beside the call, in `src/api/`.
 */
export async function sendOnce<Result, Before = undefined, Found = Result>(
  sending: Sending<Result, Before, Found>,
): Promise<Result | Found> {
  const { earlier, waits } = sending
  const own: Try = { ...deedNamed(sending.name), content: digestOf(sending.content) }
  for (let others; (others = besides(own)).length;) {
    const same = others.find(({ content }) => content === own.content && (content || !earlier))
    if (same) return same.outcome as Promise<Result | Found>
    if (!earlier && !waits) {
      for (const one of [own, ...others]) one.isBlurred = true
      break
    }
    const hasArrived = await others[0].outcome!.then(
      () => true,
      () => false,
    )
    if (hasArrived && earlier) throw refusal(earlierCode, earlier)
  }
  const outcome = settle(sending, own)
  onTheirWay.add(Object.assign(own, { outcome }))
  const leave = () => onTheirWay.delete(own)
  outcome.then(leave, leave)
  return outcome
}

/** What waits for a question that is refused, and the shopper knows it. */
const refusedBefore = new Set<string>()

async function askBefore<Before>({ name, by }: Deed, ask: () => Promise<Before>): Promise<Before | undefined> {
  const deed = name + by.ut
  try {
    const answer = await ask()
    refusedBefore.delete(deed)
    return answer
  } catch (error) {
    if (error instanceof Error) throw error
    if (!refusedBefore.delete(deed)) {
      refusedBefore.add(deed)
      throw error
    }
  }
}

async function settle<Result, Before, Found>(
  { before, send, find, isWhole, place, waits, earlier }: Sending<Result, Before, Found>,
  own: Try,
): Promise<Result | Found> {
  const { content } = own
  const isBlurred = () => !!before && own.isBlurred

  async function look(known: Before) {
    try {
      if (before && known === undefined) throw {} // without a picture nothing can be found
      const found = await waitFor(askOften(own.by, () => find(known)))
      if (!isBlurred()) {
        if (found) note(own)
        return found
      }
    } catch (error) {
      if (hasLoginEnded(error) || (error instanceof PhoneError && !isBlurred())) throw error
      noteFailure(own.name, error)
    }
    if (!waits) note(own)
    throw unknown(place)
  }

  const last = noted(own)
  const isSame = last?.content === content
  if (last && (isSame || waits || earlier)) {
    const arrived = await look(last.before as Before)
    if (arrived && isSame && (content || !earlier)) return arrived
    if (arrived && earlier) throw refusal(earlierCode, earlier)
  }

  const known = (await (before && (waits ? askBefore(own, before) : askInTime(before)))) as Before
  const canFind = () => !before || (known !== undefined && !own.isBlurred)
  mindSender(own.by)
  const wasOffline = isOffline()
  // The app may be closed before the answer comes.
  note(own, canFind() || waits ? { before: known, content, place } : undefined)
  try {
    const result = await send()
    note(own)
    if (!isWhole || isWhole(result) || !canFind()) return result
    return (await askInTime(() => find(known))) || result
  } catch (error) {
    if (isRefusal(error)) note(own)
    else if (canFind()) {
      const found = await look(known)
      if (found) return found
    } else if (!wasOffline) throw unknown(place)
    else note(own)
    throw error
  }
}
