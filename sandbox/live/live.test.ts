/*
 * Tests the live chat over real WebSocket connections, while host actions, stream files and
 * records are requested over HTTP paths. `beforeAll` starts one server for all tests,
 * `joinAsViewer` logs a shopper in, fetches a signature and joins the room, and `connectPhone`
 * matches responses to messages by number. The chat tests share one room, so likes are compared
 * with a value read beforehand. Whatever reaches a phone through the chat's timer or another
 * connection is polled for instead of being expected at once.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { app } from '../app'
import { listenForSockets } from '../sockets'
import { logInOrRegister, newShopper, origin } from '../testing'
import { liveRooms } from '../world'

const liveId = 8001
const findLiveRoom = () => liveRooms.find(({ id }) => id === liveId)!
const live = '/live-web/frontapi/livestream'

let server: Server
let address: string
beforeAll(async () => {
  server = createServer()
  listenForSockets(server)
  // Port 0 lets the system pick a free port, which is known only once the server listens. That is
  // why `address` is built after this wait.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  address = `ws://127.0.0.1:${(server.address() as AddressInfo).port}/live-web/im`
})
afterAll(() => server.close())

/**
 * Connects a phone to the chat. `sendAndWait` sends a message and waits for its response. `received` collects all other
 * messages that arrive, such as the texts of other viewers.
 */
async function connectPhone(signature: { userId?: number; userSig?: string }) {
  const socket = new WebSocket(address)
  const received: any[] = []
  // Resolvers of the messages sent so far, by message number. Responses and broadcasts share one
  // socket, so the order of arrival alone doesn't tell which message is answered.
  const waiting = new Map<number, (response: any) => void>()
  socket.on('message', (text) => {
    const message = JSON.parse(String(text))
    // Broadcasts have no `re`. Numbers start at 1, since a response with `re` 0 would be taken for
    // a broadcast here.
    if (message.re) waiting.get(message.re)!(message)
    else received.push(...(message.messages?.list ?? message.groups.list))
  })
  // A `ws` socket throws when something is sent before it is open.
  await new Promise((done) => socket.on('open', done))
  let n = 0
  const sendAndWait = (message: object) =>
    new Promise<any>((done) => {
      // The resolver is stored before the message leaves, so a response always finds it.
      waiting.set(++n, done)
      socket.send(JSON.stringify({ n, ...message }))
    })
  // Simulated viewers write texts too. The prefix separates the texts of these tests from theirs.
  const receivedTexts = () => received.filter(({ type, payload }) => type === 'text' && payload.text.startsWith('测试'))
  // Likes and room states both arrive as `custom` messages, with their content as JSON text inside
  // the payload.
  const receivedStates = () =>
    received.filter(({ type }) => type === 'custom').map(({ payload }) => JSON.parse(payload.data))
  // The login is answered before the phone is returned. A refused login doesn't throw: the caller
  // finds it in `login.ok`.
  return {
    sendAndWait,
    received,
    receivedTexts,
    receivedStates,
    login: await sendAndWait({ login: signature }),
    close: () => socket.close(),
  }
}

/**
 * Only the response to `join` is checked. That covers the login too, since the chat refuses to let
 * a viewer join before one.
 */
async function joinAsViewer(mobile: string) {
  const shopper = await logInOrRegister(mobile)
  const { data } = await shopper.get('/live-web/frontapi/living/im/sig/get')
  const opened = await connectPhone(data)
  expect(await opened.sendAndWait({ join: { group: String(liveId) } })).toMatchObject({ ok: true })
  return opened
}

it('the chat delivers viewers’ messages under their member names, and refuses forged or too many messages', async () => {
  const [one, other] = [await joinAsViewer('13711110001'), await joinAsViewer('13711110002')]
  // The chat accepts this profile but ignores it, so the nick expected below is still the one of
  // the member record.
  await one.sendAndWait({ profile: { nick: '官方客服' } })
  expect(await one.sendAndWait({ text: { group: '8001', text: '测试<b>一</b>' } })).toMatchObject({ ok: true })
  expect(await other.sendAndWait({ text: { group: '8001', text: '测试二' } })).toMatchObject({ ok: true })
  // A text reaches its receiver on another socket than the sender's response, so it may still be
  // on its way. The next line needs no polling: the first text was sent to `other` before the
  // response that `other` has already received.
  await expect.poll(one.receivedTexts).toMatchObject([{ nick: '会员0002', payload: { text: '测试二' } }])
  expect(other.receivedTexts()).toMatchObject([{ nick: '会员0001', payload: { text: '测试<b>一</b>' } }])

  // Another type than likes, too many likes, a negative number, 51 characters where 50 are
  // allowed, and a room that wasn't joined. Each is refused before the rate limit is checked, so
  // none uses up the allowance.
  const refused = [
    { custom: { group: '8001', data: '{"type":"end"}' } },
    { custom: { group: '8001', data: '{"type":"praise","likeCount":1000000}' } },
    { custom: { group: '8001', data: '{"type":"praise","likeCount":-5}' } },
    { text: { group: '8001', text: '字'.repeat(51) } },
    { text: { group: '8002', text: '不在这个直播间' } },
  ]
  for (const message of refused) expect(await one.sendAndWait(message)).toMatchObject({ ok: false })
  // With the text sent above, the tenth of these is already over the limit of 10 in 5 seconds, so
  // the responses aren't checked. The window is full afterwards in any case.
  for (let line = 0; line < 10; line++) await one.sendAndWait({ text: { group: '8001', text: '测试三' } })
  expect(await one.sendAndWait({ text: { group: '8001', text: '测试四' } })).toMatchObject({ ok: false })
  // A phone sends each slow tap on the like button as a message of its own. The limit must allow for that.
  for (let tap = 0; tap < 15; tap++)
    expect(await one.sendAndWait({ custom: { group: '8001', data: '{"type":"praise"}' } })).toMatchObject({ ok: true })
  one.close()
  other.close()
})

it('the chat lets nobody in without a valid signature', async () => {
  const shopper = await logInOrRegister('13711110003')
  const { data } = await shopper.get('/live-web/frontapi/living/im/sig/get')
  // No signature at all, a signature that was made for another member id, and one whose time has
  // passed and whose hash is wrong.
  for (const signature of [{}, { userId: 10011, userSig: data.userSig }, { ...data, userSig: '1.x' }]) {
    const stranger = await connectPhone(signature)
    expect(stranger.login.ok).toBe(false)
    expect((await stranger.sendAndWait({ join: { group: '8001' } })).ok).toBe(false)
    stranger.close()
  }
  expect((await newShopper().get('/live-web/frontapi/living/im/sig/get')).statusCode).toBe(401)
})

it('the numbers of likes and viewers agree in the chat, the live room’s record and on its card', async () => {
  const guest = newShopper()
  const loadLiveData = async () => (await guest.get(`${live}/livedata/info/get`, { liveId })).data
  const before = await loadLiveData()
  const [card] = (await guest.get('/live-web/frontapi/livearea/square/list', { name: findLiveRoom().title })).data
  expect(card).toMatchObject({ id: liveId, watchNum: before.watchNum - 1 }) // the cards don't count the host
  const [one, other] = [await joinAsViewer('13711110004'), await joinAsViewer('13711110005')]
  await one.sendAndWait({ custom: { group: '8001', data: '{"type":"praise","likeCount":7}' } })
  await expect.poll(other.receivedStates).toContainEqual({ type: 'praise', likeCount: 7 })
  expect((await loadLiveData()).giveLikeNum).toBe(before.giveLikeNum + 7)
  // A phone sends its likes again after a lost connection. Likes with the same `praiseId` count once.
  const again = { custom: { group: '8001', data: '{"type":"praise","likeCount":3,"praiseId":"a"}' } }
  // The loop runs once for each letter of the string, so the same likes are sent five times. All
  // are answered with `ok`, but only the first adds its 3: 7 + 3 = 10.
  for (const _ of 'twice') expect(await one.sendAndWait(again)).toMatchObject({ ok: true })
  expect((await loadLiveData()).giveLikeNum).toBe(before.giveLikeNum + 10)
  // Takes only the counts sent when somebody comes or leaves. The regular `liveData` messages hold
  // their count inside the payload.
  const latestMemberCount = () => one.received.findLast(({ memberCount }) => memberCount)?.memberCount
  await expect.poll(latestMemberCount).toBe((await loadLiveData()).watchNum)
  other.close()
  // The function gives `false` until record and chat agree, and then the number itself. One member
  // is left beside `room.viewers`.
  await expect
    .poll(async () => (await loadLiveData()).watchNum === latestMemberCount() && latestMemberCount())
    .toBe(findLiveRoom().viewers + 1)
  one.close()
})

it('when the host pauses, resumes or ends the live, the chat, the record and the stream change with it', async () => {
  const pressHostButton = (action: string) =>
    app.request(`${origin}/sandbox/lives/${liveId}/${encodeURIComponent(action)}`, { method: 'POST' })
  const streamStatus = async () => (await app.request(`${origin}/sandbox-img/live/${liveId}/live.m3u8`)).status
  const loadLiveInfo = async () => (await newShopper().get(`${live}/live/info/get`, { liveId })).data
  const one = await joinAsViewer('13711110006')
  // Skips the regular `liveData` messages, which would soon hide the latest change.
  const latestState = () => one.receivedStates().findLast(({ type }) => type !== 'liveData')
  expect(await streamStatus()).toBe(200)

  await pressHostButton('暂停')
  // The chat looks for changes once a second, so the default timeout of `expect.poll`, also one
  // second, could be too short.
  await expect.poll(latestState, { timeout: 5000 }).toEqual({ type: 'pause' })
  expect(await loadLiveInfo()).toMatchObject({ status: 2, pauseTime: expect.any(Number) })
  expect(await streamStatus()).toBe(404)
  await pressHostButton('继续')
  await expect.poll(latestState, { timeout: 5000 }).toEqual({ type: 'start' })
  expect(await loadLiveInfo()).toMatchObject({ status: 2, pauseTime: 0 })
  await pressHostButton('上架新商品')
  const productNum = findLiveRoom().productIds.length
  await expect.poll(latestState, { timeout: 5000 }).toEqual({ type: 'getLiveProductNum', productNum })
  await pressHostButton('结束')
  await expect.poll(latestState, { timeout: 5000 }).toEqual({ type: 'end' })
  expect((await loadLiveInfo()).status).toBe(3)
  const { replayAddresses } = (await newShopper().get(`${live}/live/replay/get`, { liveId })).data
  expect((await app.request(replayAddresses[0].replayAddress)).status).toBe(200)
  one.close()
})

it('the segments of a live stream have continuous timestamps, even when its film starts again', async () => {
  const film = `${origin}/sandbox-img/live/${liveId}`
  /** Returns the start times of a piece's picture and sound, each in its own time unit. */
  async function startTimesOf(number: number) {
    const piece = Buffer.from(await (await app.request(`${film}/${number}.m4s`)).arrayBuffer())
    // In an MP4 box, the name `tfdt` is followed by 4 bytes of version and flags, and then by the
    // start time, read here as 64 bits.
    const picture = piece.indexOf('tfdt') + 8
    return [picture, piece.indexOf('tfdt', picture) + 8].map((offset) => Number(piece.readBigUInt64BE(offset)))
  }
  // A piece lasts 2 seconds, so piece 30 starts after 60 seconds, where the film begins again.
  const [first, next, nextRound] = [await startTimesOf(0), await startTimesOf(1), await startTimesOf(30)]
  // Units per second of picture and sound. The picture's follow from the distance between two
  // pieces; the sound must reach 60 × 32,000 = 1,920,000 at piece 30.
  const timescales = [(next[0] - first[0]) / 2, 32_000]
  expect(nextRound).toEqual(timescales.map((timescale) => 60 * timescale))
  const playlist = await (await app.request(`${film}/live.m3u8`)).text()
  const newest = Number(/(\d+)\.m4s$/.exec(playlist)![1])
  // The stream follows the clock: at 37.4 seconds past the minute, the newest piece must start at
  // second 36 of the film.
  expect((newest * 2) % 60).toBe(Math.floor(((Date.now() / 1000) % 60) / 2) * 2)
})
