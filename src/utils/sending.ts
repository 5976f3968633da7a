import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import { refusalInPlace } from './failures'
import { minCache } from './min-cache'
import { pause } from './pause'
import { minRequest, type ServerReply } from './request/min-request'

/** What the server knew before something was sent of which nobody knows yet whether it has arrived. */
export interface Unsettled {
  before?: unknown
  content?: string
}

interface Sending<Result, Before, Found> {
  /**
   * What is done, and to what: "comment 812". Until the server has told what came of the last try, nothing else is sent
   * under this name, from whichever page, also after a restart of the app.
   */
  name: string
  /** What is sent, where another content is another thing: a second text after a lost first one is sent as well. */
  content?: unknown
  /** Asks the server first for what `find` compares with, such as the ids that are there already. */
  before?: () => Promise<Before>
  send: () => Promise<Result>
  /** Asks the server what has come of it. Nothing: it hasn't arrived. */
  find: (before: Before) => Promise<Result | Found | false | null | undefined>
  /**
   * What must not come on top of an earlier one that the shopper knows nothing of, such as a second payout: when that one
   * turns out to have arrived, and wasn't just the same `content`, they are told so in these words, and nothing is sent.
   */
  earlier?: string
}

/** Also a refusal, which has a code at least, where a gateway's own page has none. */
const isAnswer = (error: unknown) => !(error instanceof Error) && (error as Partial<ServerReply> | null)?.code != null

/** In ms. A line that swallows everything must not keep the shopper waiting for minutes. */
const longestSearch = 15_000

/** Asks again while the line is bad. */
async function askOften<Result>(ask: () => Promise<Result>): Promise<Result> {
  const end = Date.now() + longestSearch
  for (let wait = 0; ; wait = 3 * wait || 1000) {
    await pause(wait)
    try {
      return await ask()
    } catch (error) {
      if (isAnswer(error) || wait > 1000 || Date.now() > end) throw error
    }
  }
}

/**
 * Sends what the server takes twice without harm, since it only sets something or knows it again: after a lost answer the
 * same is sent again.
 */
export async function sendAgain<Result>(send: () => Promise<Result>): Promise<Result> {
  try {
    return await send()
  } catch (error) {
    if (isAnswer(error)) throw error
    return askOften(send)
  }
}

/** `minRequest.post` for such calls. */
export const postAgain: typeof minRequest.post = (url, data, options) =>
  sendAgain(() => minRequest.post(url, data, options))

/**
 * Sends what a code or a ticket proves, which counts once: after a lost answer the same is sent again. When that is
 * refused, the first has used the proof up. `find` can then tell what has come of it; else the shopper reads in `spent`
 * what they can do, or the server's own words.
 */
export async function sendProven<Result>(
  send: () => Promise<Result>,
  spent?: string,
  find?: () => Promise<Result | undefined>,
): Promise<Result> {
  try {
    return await send()
  } catch (error) {
    if (isAnswer(error)) throw error
  }
  try {
    return await askOften(send)
  } catch (error) {
    if (!isAnswer(error)) throw error
    const refusal = refusalInPlace(error) ?? ''
    const found = await find?.()
    if (found) return found
    showToast({ title: spent ?? refusal })
    throw error
  }
}

/** Tells texts apart without keeping them: what is noted stays on the phone when its member logs out. */
function digest(text: string) {
  let hash = 0
  for (const sign of text) hash = Math.imul(hash ^ sign.codePointAt(0)!, 16777619)
  return hash.toString(36)
}
const ownName = (name: string) => digest(`${minCache.get('mobile')} ${name}`)

function note(name: string, entry?: Unsettled) {
  const { [name]: _, ...others } = minCache.get('unsettled') ?? {}
  minCache.set('unsettled', entry ? { ...others, [name]: entry } : others)
}

/** For what the shopper has seen by themselves meanwhile. */
export const forget = (name: string) => note(ownName(name))

const earlierCode = 'earlier'
function tellEarlier(message: string): never {
  showToast({ title: message })
  throw { code: earlierCode, message } satisfies Partial<ServerReply>
}

/** What was sent before has arrived, and the shopper knows it by now. */
export const isEarlier = (error: unknown) => (error as Partial<ServerReply> | null)?.code === earlierCode

const onTheirWay = new Map<string, { content?: string; outcome: Promise<unknown> }>()

/**
 * Sends what must not happen twice. When the answer gets lost, the server is asked what has come of it, and what it has
 * found is the answer. Stands beside the call, in `src/api/`.
 */
export async function sendOnce<Result, Before = undefined, Found = Result>(
  sending: Sending<Result, Before, Found>,
): Promise<Result | Found> {
  const { earlier } = sending
  const name = ownName(sending.name)
  const content = sending.content ? digest(JSON.stringify(sending.content)) : undefined
  for (let running; (running = onTheirWay.get(name));) {
    if (running.content === content && (content || !earlier)) return running.outcome as Promise<Result | Found>
    const hasArrived = await running.outcome.then(
      () => true,
      () => false,
    )
    if (hasArrived && earlier) tellEarlier(earlier)
  }
  const outcome = settle({ ...sending, name }, content)
  onTheirWay.set(name, { content, outcome })
  const leave = () => onTheirWay.delete(name)
  outcome.then(leave, leave)
  return outcome
}

async function settle<Result, Before, Found>(
  { name, before, send, find, earlier }: Sending<Result, Before, Found>,
  content?: string,
): Promise<Result | Found> {
  /** What isn't there yet may still be on its way: it is asked about once more before the next try. */
  async function look(known: Before) {
    const silence = pause(longestSearch).then(() => Promise.reject(new PhoneError('sending:fail timeout')))
    const found = await Promise.race([askOften(() => find(known)), silence])
    if (found) note(name)
    return found
  }
  /** Of what has a state of its own the server refuses a second by itself: a question that it won't answer blocks nobody. */
  function goOnIfRefused(error: unknown): undefined {
    if (before || !isAnswer(error)) throw error
  }
  const last = minCache.get('unsettled')?.[name]
  const arrived = last && (await look(last.before as Before).catch(goOnIfRefused))
  if (arrived) {
    const isSame = last.content === content
    if (isSame && (content || !earlier)) return arrived
    if (earlier) tellEarlier(earlier)
  }

  const known = (await before?.()) as Before
  note(name, { before: known, content }) // the app may be closed before the answer comes
  try {
    const result = await send()
    note(name)
    return result
  } catch (error) {
    if (isAnswer(error)) {
      note(name)
      throw error
    }
    const found = await look(known).catch(() => undefined)
    if (found) return found
    throw error
  }
}

const isIn = (ids: string[], id: unknown) => ids.includes(String(id))

/** For what a list shows once it has arrived: a row with an id that wasn't there. */
export const byNewRow = <Row extends object>(
  rows: () => Promise<Row[] | null | undefined>,
  key = 'id' as keyof Row,
) => ({
  before: async () => ((await rows()) ?? []).map((row) => String(row[key])),
  find: async (before: string[]) => (await rows())?.find((row) => !isIn(before, row[key])),
})

/**
 * The same for the first page of what comes latest first, where older rows move up when others are deleted. `isMeant`
 * leaves out what others add.
 */
export const byLatestRow = <Row extends { id: unknown }>(
  rows: () => Promise<Row[] | null | undefined>,
  isMeant: (row: Row) => boolean = () => true,
) => ({
  ...byNewRow(rows),
  async find(before: string[]) {
    const latest = (await rows()) ?? []
    const known = latest.findIndex(({ id }) => isIn(before, id))
    return latest.slice(0, known < 0 ? undefined : known).find(isMeant)
  },
})

/** Makes of what was found what the call would have answered. */
export const answeredAs = <Before, Found, Answer>(
  { before, find }: { before: () => Promise<Before>; find: (before: Before) => Promise<Found | undefined> },
  answer: (found: Found) => Answer | Promise<Answer>,
) => ({
  before,
  async find(known: Before) {
    const found = await find(known)
    return found && answer(found)
  },
})

/** For what a list no longer shows when it has gone. */
export const byGoneRow = <Row extends object>(
  rows: () => Promise<Row[] | null | undefined>,
  id: unknown,
  key = 'id' as keyof Row,
) => ({ find: async () => !(await rows())?.some((row) => String(row[key]) === String(id)) })

/** For a list that never gets shorter, and whose rows have no id: it is longer than it was. */
export const byTotal = (list: () => Promise<{ total?: number }>) => ({
  before: async () => (await list()).total ?? 0,
  find: async (before: number) => ((await list()).total ?? 0) > before,
})
