// Sends requests whose response may get lost. For example, the server receives an order, but the phone loses the
// network before the response arrives. If the app just sent the order again, the member would get everything twice.
// - `sendOnce` asks the server whether the first request has arrived before it sends again.
// - `sendWithRetry` and `postWithRetry` send again at once. They are for requests that do no harm if they arrive twice.
// - `sendProven` is for requests that the server accepts only once, such as those with a one-time code.
import { PhoneError } from '@/kit/failure'
import { isOffline } from '@/kit/network'
import { pageTitleOf, type PageName } from '@/kit/pages'
import { randomId } from '@/kit/random-id'
import { hasLoginExpired, isRefusal, logUnlessRefused } from './failures'
import { minCache } from './min-cache'
import { pause } from './pause'
import { minRequest, type RequestOptions, type ServerReply } from './request/min-request'
import { sendInTurn } from './send-in-turn'
import { currentUser, digest, isSameUser, assertSameUser, mobileCodeLength, type User } from './current-user'

interface RequestKey {
  name: string
  by: User
}
/** Note about a request without a response. The app doesn't know yet whether the request has arrived. */
export interface UnsettledRequest extends RequestKey {
  before?: unknown
  content?: string
  place?: PageName
  /** `Idempotency-Key` of a `sendProven` request, which is sent again with the same key. */
  idempotencyKey?: string
}

/**
 * Request that must not happen twice, with everything that `sendOnce` needs after a lost response. A comment on a post
 * is an example:
 * 1. `before` notes the present state, here the ids of the existing comments. If that fails, the comment is sent all
 * the same.
 * 2. `send` sends the comment.
 * 3. If there is no response, `find` looks for a comment with a new id, and returns it as the result.
 * 4. If `find` finds nothing, the shopper sees an error. The comment may still be on its way, so their next tap calls
 *    `find` again before it sends. As long as there is no network, nothing more is sent.
 * 5. If the app can't find out, such as when a gateway responds in place of the service, the shopper reads on which page
 *    to look, and the next tap calls `find` again. If that fails as well, the tap after it sends again.
 * 6. If `before` has failed, or once the shopper has opened that page, the next tap sends without calling `find`.
 *
 * Two requests with the same `name` and different `content` may be sent at the same time, except with `record`, `waits`
 * or `earlierMessage`. A new row on the server may then come from either of them, so a lost response leaves the result
 * unknown.
 */
interface Sending<Result, Before, Found> {
  /**
   * Action and the record that it is for, such as "comment 812". If the result of the last request with this name is
   * unknown, the app looks for it before it sends again. This also applies on other pages, and after a restart of the
   * app.
   */
  name: string
  /**
   * Content of the request, which tells requests with the same `name` apart. For example, a second comment with another
   * text is sent even if the result of the first one is unknown.
   */
  content?: unknown
  /**
   * Record that the request changes, such as "address". The request then waits for earlier changes by `sendInTurn`, and
   * `before` and `find` mustn't use `loadAfterChanges`. With `waits` or `earlierMessage`, `name` is the default.
   */
  record?: string
  /**
   * Returns the present state, with which `find` compares the new one, such as the ids in a list. Not needed if `find`
   * recognises the result without it.
   */
  before?: () => Promise<Before>
  /** Sends the request, and passes the options on to it. */
  send: (options?: RequestOptions) => Promise<Result>
  /** Asks the server for the result of the request. An empty result means that the request hasn't arrived. */
  find: (before: Before) => Promise<Result | Found | false | null | undefined>
  /**
   * Whether the response contains what the page needs next, such as an id. If not, `find` is called for it, even though
   * the request has succeeded.
   */
  isWhole?: (result: Result) => unknown
  /**
   * Name of the page that shows the result. The shopper is told to look there if the app can't find out the result. If
   * missing, the shopper is told to open the current page again.
   */
  resultPage?: PageName
  /**
   * Whether a second request would do harm, such as a second payout. The request is then sent only after `before` has
   * succeeded, and after `find` has cleared up an earlier request with an unknown result. If the server refuses
   * `before`, the shopper sees its message. Their next tap calls `before` again, and sends the request even if `before`
   * is refused once more. But nothing is sent as long as an earlier result is unknown.
   */
  waits?: boolean
  /**
   * Message for a shopper who doesn't know that an earlier request has arrived. The new request then isn't sent. If
   * both have the same `content`, the earlier result is returned without this message.
   */
  earlierMessage?: string
}

/**
 * Longest time in ms for which the shopper waits while the app finds out whether an earlier request has arrived.
 * Without a limit, a bad connection could keep them waiting for minutes.
 */
const longestSearch = 15_000
/** Longest time in ms for which an action waits for a response that it can do without, such as that of `before`. */
const longestWait = 2000

const withTimeout = <Answer>(ms: number, response: Promise<Answer>) =>
  Promise.race([response, pause(ms).then(() => Promise.reject(new PhoneError('sending:fail timeout')))])

/** Whether the back end responds at all, even if one of its services hangs. Any response counts, even a "not found". */
const isBackEndReachable = () =>
  withTimeout(longestWait, minRequest.get('/', {})).then(
    () => true,
    (error) => !(error instanceof PhoneError),
  )

/**
 * Waits for a response, but no longer than `longestSearch`. Rejects with a `PhoneError` only if there is no connection
 * to the back end. If only this service hangs, rejects with an empty record, as if the service had broken down.
 */
export async function withSearchTimeout<Answer>(response: Promise<Answer>): Promise<Answer> {
  try {
    return await withTimeout(longestSearch, response)
  } catch (error) {
    const hangs = error instanceof PhoneError && error.errMsg.endsWith('timeout')
    throw hangs && (await isBackEndReachable()) ? {} : error
  }
}

/**
 * Loads data that are useful for an action, but not necessary. Returns `undefined` if the request fails or takes longer
 * than `longest` ms.
 */
export const loadInTime = <Answer>(load: () => Promise<Answer>, longest = longestWait): Promise<Answer | undefined> =>
  withTimeout(longest, load()).catch(() => undefined)

/**
 * Sends a request up to three times, with growing pauses, until there is a result or a refusal. Stops if the member has
 * logged out, or another one has logged in.
 */
async function sendUpToThreeTimes<Result>(by: User, sendOne: () => Promise<Result>): Promise<Result> {
  const end = Date.now() + longestSearch
  for (let wait = 0; ; wait = 3 * wait || 1000) {
    await pause(wait)
    assertSameUser(by)
    try {
      return await sendOne()
    } catch (error) {
      if (isRefusal(error) || wait > 1000 || Date.now() > end) throw error
    }
  }
}

/**
 * Sends a request that does no harm if it arrives twice, such as a change of a setting. After a lost response, sends it
 * again, except if the request has taken more than 50 seconds. Otherwise, while a service is silent, the shopper would
 * see the error only after two minutes. If the request changes a `record`, such as "address", it waits for earlier
 * changes by `sendInTurn`.
 */
export async function sendWithRetry<Result>(
  send: (options?: RequestOptions) => Promise<Result>,
  record?: string,
): Promise<Result> {
  if (record) return sendInTurn(record, (options) => sendWithRetry(() => send(options)))
  const [by, start] = [currentUser(), Date.now()]
  try {
    return await send()
  } catch (error) {
    if (isRefusal(error)) throw error
    assertSameUser(by)
    if (Date.now() - start > 50_000) throw error
    return sendUpToThreeTimes(by, send)
  }
}

/**
 * Does the same as `minRequest.post`, but sends the request again after a lost response. Only for requests that do no
 * harm if they arrive twice.
 */
export const postWithRetry = <Data = any>(
  url: string,
  data?: object,
  { record, ...options }: RequestOptions & { record?: string } = {},
) => sendWithRetry((limit) => minRequest.post<Data>(url, data, { ...options, ...limit }), record)

const mobileNumbers = /\b1\d{10}\b/g
/** Returns a short code for a request's content, from which no mobile number in it can be guessed. */
const digestOf = (content: unknown) =>
  content
    ? digest(JSON.stringify(content).replace(mobileNumbers, (mobile) => digest(mobile).slice(-mobileCodeLength)))
    : undefined

const requestKeyFor = (name: string): RequestKey => ({ name: digest(name), by: currentUser() })
const isSameRequest = (one: RequestKey, other: RequestKey) => one.name === other.name && isSameUser(one.by, other.by)

const unsettledEntries = () => minCache.get('unsettledDeeds') ?? []
const unsettledEntryOf = (key: RequestKey) => unsettledEntries().find((one) => isSameRequest(one, key))
function saveUnsettledEntry(key: RequestKey, entry?: Omit<UnsettledRequest, keyof RequestKey>) {
  const others = unsettledEntries().filter((one) => !isSameRequest(one, key))
  minCache.set('unsettledDeeds', entry ? [...others, { name: key.name, by: key.by, ...entry }] : others)
}

/** Forgets requests with an unknown result if this page shows the result, since the shopper has now seen it. */
export function forgetUnsettledShownOn(page: string) {
  const by = currentUser()
  for (const one of unsettledEntries())
    if (one.place === page && isSameUser(one.by, by) && !sameRequestsUnderWay(one).length) saveUnsettledEntry(one)
}

interface Proven<Result> {
  /** Name of the action, such as "login". */
  name: string
  /**
   * Everything that makes the request valid only once, such as a one-time code with the data that are sent together
   * with it. With another `proof`, the shopper's next tap counts as a new request.
   */
  proof: unknown
  /**
   * Sends the request. `options` contain an `Idempotency-Key`, which stays the same when the request is repeated, so
   * that the server returns its first response again. Leave `options` out if the shopper may really want the same thing
   * twice, such as a second reward.
   */
  send: (options: RequestOptions) => Promise<Result>
  /** Asks the server for the result of the first request, if the server can tell. */
  find?: () => Promise<Result | undefined>
  /**
   * Message that says what the shopper can do if the result is unknown. If missing, the server's own message is shown.
   */
  unknownOutcomeMessage?: string
}

/**
 * Sends a request that the server accepts only once, such as one with a one-time code. After a lost response, the same
 * request is sent again, and the shopper's next tap does so, too. If the server refuses it then, the first request has
 * probably succeeded, so `find` asks for its result.
 */
export async function sendProven<Result>({
  name,
  proof,
  send,
  find,
  unknownOutcomeMessage,
}: Proven<Result>): Promise<Result> {
  const [own, content] = [requestKeyFor(name), digestOf(proof)]
  const last = unsettledEntryOf(own)
  const idempotencyKey = (last?.content === content && last?.idempotencyKey) || randomId()
  const saveIfLost = (error: unknown) => {
    if (!isRefusal(error)) saveUnsettledEntry(own, { content, idempotencyKey })
    throw error
  }
  try {
    const result = await sendWithRetry(() => send({ header: { 'Idempotency-Key': idempotencyKey } }).catch(saveIfLost))
    saveUnsettledEntry(own)
    return result
  } catch (error) {
    if (!isRefusal(error) || unsettledEntryOf(own)?.content !== content) throw error
    assertSameUser(own.by)
    const found = await find?.().catch((failure) => {
      if (failure instanceof PhoneError) throw failure
    })
    saveUnsettledEntry(own)
    if (found) return found
    throw unknownOutcomeMessage ? createRefusal(unknownCode, unknownOutcomeMessage) : error
  }
}

const [earlierCode, unknownCode] = ['earlier', 'unknown']
const createRefusal = (code: string, message: string): Partial<ServerReply> => ({ code, message })

/**
 * Whether a request wasn't sent, since an earlier one for the same action has succeeded after all. The error's message
 * tells the shopper.
 */
export const hasArrivedEarlier = (error: unknown) => (error as Partial<ServerReply> | null)?.code === earlierCode
/** Whether the result of a request is unknown. The error's message tells the shopper where to look, or what to do. */
export const isOutcomeUnknown = (error: unknown) => (error as Partial<ServerReply> | null)?.code === unknownCode

function unknownOutcomeRefusal(page?: PageName) {
  const title = page && pageTitleOf(page)
  return createRefusal(unknownCode, `没有收到结果，请${title ? `到“${title}”` : '重新进入本页'}查看`)
}

interface Try extends RequestKey {
  content?: string
  outcome?: Promise<unknown>
  hasArrived?: boolean
  /**
   * Whether another request with the same name was sent at the same time. A new row on the server may then come from
   * either of the two.
   */
  isAmbiguous?: boolean
}

const underWay = new Set<Try>()
const sameRequestsUnderWay = (key: RequestKey) => [...underWay].filter((one) => isSameRequest(one, key))

/**
 * Sends a request that must not happen twice. If the response is lost, asks the server for the result, and returns
 * that. Used by the calls in `src/api/`.
 */
export async function sendOnce<Result, Before = undefined, Found = Result>(
  sending: Sending<Result, Before, Found>,
): Promise<Result | Found> {
  const { name, earlierMessage, waits, record = earlierMessage || waits ? name : undefined } = sending
  const own: Try = { ...requestKeyFor(name), content: digestOf(sending.content) }
  const others = sameRequestsUnderWay(own)
  const same = others.find(({ content }) => content === own.content && (content || !earlierMessage))
  if (same) return same.outcome as Promise<Result | Found>
  if (!record && others.length) for (const one of [own, ...others]) one.isAmbiguous = true
  async function run(options?: RequestOptions) {
    if (earlierMessage && others.some(({ hasArrived }) => hasArrived)) throw createRefusal(earlierCode, earlierMessage)
    const result = await sendAndFindOutcome(sending, own, options)
    own.hasArrived = true
    return result
  }
  const outcome = record ? sendInTurn(record, run) : run()
  underWay.add(Object.assign(own, { outcome }))
  const removeFromUnderWay = () => underWay.delete(own)
  outcome.then(removeFromUnderWay, removeFromUnderWay)
  return outcome
}

/**
 * Actions whose `before` was refused. The shopper has seen the refusal, so their next tap sends the request even if
 * `before` is refused again.
 */
const refusedBefore = new Set<string>()

async function loadStateBefore<Before>(
  { name, by }: RequestKey,
  load: () => Promise<Before>,
): Promise<Before | undefined> {
  const memoryKey = name + by.ut
  try {
    const state = await load()
    refusedBefore.delete(memoryKey)
    return state
  } catch (error) {
    if (error instanceof Error) throw error
    if (!refusedBefore.delete(memoryKey)) {
      refusedBefore.add(memoryKey)
      throw error
    }
  }
}

async function sendAndFindOutcome<Result, Before, Found>(
  { before, send, find, isWhole, resultPage, waits, earlierMessage }: Sending<Result, Before, Found>,
  own: Try,
  options?: RequestOptions,
): Promise<Result | Found> {
  const { content } = own
  const isAmbiguous = () => !!before && own.isAmbiguous

  /**
   * Asks the server for the result. If there is no clear answer, the request is forgotten only if `isNextTap` is true.
   */
  async function findResultOnServer(known: Before, isNextTap = false) {
    try {
      if (before && known === undefined) throw {} // there is no old state to compare with
      const found = await withSearchTimeout(sendUpToThreeTimes(own.by, () => find(known)))
      if (!isAmbiguous()) {
        if (found) saveUnsettledEntry(own)
        return found
      }
    } catch (error) {
      if (hasLoginExpired(error) || (error instanceof PhoneError && !isAmbiguous())) throw error
      logUnlessRefused(own.name, error)
    }
    if (isAmbiguous() || (isNextTap && !waits)) saveUnsettledEntry(own)
    throw unknownOutcomeRefusal(resultPage)
  }

  const last = unsettledEntryOf(own)
  const isSame = last?.content === content
  if (last && (isSame || waits || earlierMessage)) {
    const arrived = await findResultOnServer(last.before as Before, true)
    if (arrived && isSame && (content || !earlierMessage)) return arrived
    if (arrived && earlierMessage) {
      if (!before) saveUnsettledEntry(own, last) // `find` could mistake this result for that of a later request
      throw createRefusal(earlierCode, earlierMessage)
    }
  }

  const known = (await (before && (waits ? loadStateBefore(own, before) : loadInTime(before)))) as Before
  // If an earlier version with other `content` may have arrived, `find` could mistake it for this one. The note about it
  // stays until the server responds. Its empty `content` keeps `find` from being called for any of the versions.
  const earlierVersion = !before && !earlierMessage && last && !isSame ? { content: '', place: resultPage } : undefined
  const canFind = () => (before ? known !== undefined && !own.isAmbiguous : !earlierVersion)
  assertSameUser(own.by)
  const wasOffline = isOffline()
  // The request is noted before it is sent, since the app may be closed before the response arrives.
  saveUnsettledEntry(own, canFind() || waits ? { before: known, content, place: resultPage } : earlierVersion)
  try {
    const result = await send(options)
    saveUnsettledEntry(own)
    if (!isWhole || isWhole(result) || !canFind()) return result
    return (await loadInTime(() => find(known))) || result
  } catch (error) {
    if (isRefusal(error)) saveUnsettledEntry(own)
    else if (canFind()) {
      const found = await findResultOnServer(known)
      if (found) return found
    } else if (!wasOffline) throw unknownOutcomeRefusal(resultPage)
    else saveUnsettledEntry(own, earlierVersion)
    throw error
  }
}
