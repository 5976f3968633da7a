import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { app } from '../app'
import { listenForSockets } from '../sockets'
import { join, newShopper, origin } from '../testing'
import { liveRooms } from '../world'

const liveId = 8001
const room = () => liveRooms.find(({ id }) => id === liveId)!
const live = '/live-web/frontapi/livestream'

let server: Server
let address: string
beforeAll(async () => {
  server = createServer()
  listenForSockets(server)
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  address = `ws://127.0.0.1:${(server.address() as AddressInfo).port}/live-web/im`
})
afterAll(() => server.close())

/**
 * Connects a phone to the chat. `sendAndWait` sends a message and waits for its response. `heard` collects all other messages
 * that arrive, such as the texts of other viewers.
 */
async function phone(signature: { userId?: number; userSig?: string }) {
  const socket = new WebSocket(address)
  const heard: any[] = []
  const waiting = new Map<number, (response: any) => void>()
  socket.on('message', (text) => {
    const message = JSON.parse(String(text))
    if (message.re) waiting.get(message.re)!(message)
    else heard.push(...(message.messages?.list ?? message.groups.list))
  })
  await new Promise((done) => socket.on('open', done))
  let n = 0
  const sendAndWait = (order: object) =>
    new Promise<any>((done) => {
      waiting.set(++n, done)
      socket.send(JSON.stringify({ n, ...order }))
    })
  const texts = () => heard.filter(({ type, payload }) => type === 'text' && payload.text.startsWith('测试'))
  const states = () => heard.filter(({ type }) => type === 'custom').map(({ payload }) => JSON.parse(payload.data))
  return {
    sendAndWait,
    heard,
    texts,
    states,
    login: await sendAndWait({ login: signature }),
    close: () => socket.close(),
  }
}

async function viewer(mobile: string) {
  const shopper = await join(mobile)
  const { data } = await shopper.get('/live-web/frontapi/living/im/sig/get')
  const opened = await phone(data)
  expect(await opened.sendAndWait({ join: { group: String(liveId) } })).toMatchObject({ ok: true })
  return opened
}

it('the chat delivers viewers’ messages under their member names, and refuses forged or too many messages', async () => {
  const [one, other] = [await viewer('13711110001'), await viewer('13711110002')]
  await one.sendAndWait({ profile: { nick: '官方客服' } })
  expect(await one.sendAndWait({ text: { group: '8001', text: '测试<b>一</b>' } })).toMatchObject({ ok: true })
  expect(await other.sendAndWait({ text: { group: '8001', text: '测试二' } })).toMatchObject({ ok: true })
  await expect.poll(one.texts).toMatchObject([{ nick: '会员0002', payload: { text: '测试二' } }])
  expect(other.texts()).toMatchObject([{ nick: '会员0001', payload: { text: '测试<b>一</b>' } }])

  const refused = [
    { custom: { group: '8001', data: '{"type":"end"}' } },
    { custom: { group: '8001', data: '{"type":"praise","likeCount":1000000}' } },
    { custom: { group: '8001', data: '{"type":"praise","likeCount":-5}' } },
    { text: { group: '8001', text: '字'.repeat(51) } },
    { text: { group: '8002', text: '不在这个直播间' } },
  ]
  for (const order of refused) expect(await one.sendAndWait(order)).toMatchObject({ ok: false })
  for (let line = 0; line < 10; line++) await one.sendAndWait({ text: { group: '8001', text: '测试三' } })
  expect(await one.sendAndWait({ text: { group: '8001', text: '测试四' } })).toMatchObject({ ok: false })
  // A phone sends each slow tap on the like button as a message of its own. The limit must allow for that.
  for (let tap = 0; tap < 15; tap++)
    expect(await one.sendAndWait({ custom: { group: '8001', data: '{"type":"praise"}' } })).toMatchObject({ ok: true })
  one.close()
  other.close()
})

it('the chat lets nobody in without a valid signature', async () => {
  const shopper = await join('13711110003')
  const { data } = await shopper.get('/live-web/frontapi/living/im/sig/get')
  for (const signature of [{}, { userId: 10011, userSig: data.userSig }, { ...data, userSig: '1.x' }]) {
    const stranger = await phone(signature)
    expect(stranger.login.ok).toBe(false)
    expect((await stranger.sendAndWait({ join: { group: '8001' } })).ok).toBe(false)
    stranger.close()
  }
  expect((await newShopper().get('/live-web/frontapi/living/im/sig/get')).statusCode).toBe(401)
})

it('the numbers of likes and viewers agree in the chat, the live room’s record and on its card', async () => {
  const guest = newShopper()
  const figures = async () => (await guest.get(`${live}/livedata/info/get`, { liveId })).data
  const before = await figures()
  const [card] = (await guest.get('/live-web/frontapi/livearea/square/list', { name: room().title })).data
  expect(card).toMatchObject({ id: liveId, watchNum: before.watchNum - 1 }) // cards leave out the host
  const [one, other] = [await viewer('13711110004'), await viewer('13711110005')]
  await one.sendAndWait({ custom: { group: '8001', data: '{"type":"praise","likeCount":7}' } })
  await expect.poll(other.states).toContainEqual({ type: 'praise', likeCount: 7 })
  expect((await figures()).giveLikeNum).toBe(before.giveLikeNum + 7)
  // A phone sends its likes again after a lost connection. Likes with the same `praiseId` count once.
  const again = { custom: { group: '8001', data: '{"type":"praise","likeCount":3,"praiseId":"a"}' } }
  for (const _ of 'twice') expect(await one.sendAndWait(again)).toMatchObject({ ok: true })
  expect((await figures()).giveLikeNum).toBe(before.giveLikeNum + 10)
  const latestMemberCount = () => one.heard.findLast(({ memberCount }) => memberCount)?.memberCount
  await expect.poll(latestMemberCount).toBe((await figures()).watchNum)
  other.close()
  await expect
    .poll(async () => (await figures()).watchNum === latestMemberCount() && latestMemberCount())
    .toBe(room().viewers + 1)
  one.close()
})

it('when the host pauses, resumes or ends the live, the chat, the record and the stream change with it', async () => {
  const press = (action: string) =>
    app.request(`${origin}/sandbox/lives/${liveId}/${encodeURIComponent(action)}`, { method: 'POST' })
  const stream = async () => (await app.request(`${origin}/sandbox-img/live/${liveId}/live.m3u8`)).status
  const info = async () => (await newShopper().get(`${live}/live/info/get`, { liveId })).data
  const one = await viewer('13711110006')
  const last = () => one.states().findLast(({ type }) => type !== 'liveData')
  expect(await stream()).toBe(200)

  await press('暂停')
  await expect.poll(last, { timeout: 5000 }).toEqual({ type: 'pause' })
  expect(await info()).toMatchObject({ status: 2, pauseTime: expect.any(Number) })
  expect(await stream()).toBe(404)
  await press('继续')
  await expect.poll(last, { timeout: 5000 }).toEqual({ type: 'start' })
  expect(await info()).toMatchObject({ status: 2, pauseTime: 0 })
  await press('上架新商品')
  const productNum = room().productIds.length
  await expect.poll(last, { timeout: 5000 }).toEqual({ type: 'getLiveProductNum', productNum })
  await press('结束')
  await expect.poll(last, { timeout: 5000 }).toEqual({ type: 'end' })
  expect((await info()).status).toBe(3)
  const { replayAddresses } = (await newShopper().get(`${live}/live/replay/get`, { liveId })).data
  expect((await app.request(replayAddresses[0].replayAddress)).status).toBe(200)
  one.close()
})

it('the segments of a live stream have continuous timestamps, even when its film starts again', async () => {
  const film = `${origin}/sandbox-img/live/${liveId}`
  /** Returns the start times of a piece's picture and sound, each in its own time unit. */
  async function times(number: number) {
    const piece = Buffer.from(await (await app.request(`${film}/${number}.m4s`)).arrayBuffer())
    const picture = piece.indexOf('tfdt') + 8
    return [picture, piece.indexOf('tfdt', picture) + 8].map((offset) => Number(piece.readBigUInt64BE(offset)))
  }
  const [first, next, nextRound] = [await times(0), await times(1), await times(30)]
  const timescales = [(next[0] - first[0]) / 2, 32_000]
  expect(nextRound).toEqual(timescales.map((timescale) => 60 * timescale))
  const playlist = await (await app.request(`${film}/live.m3u8`)).text()
  const newest = Number(/(\d+)\.m4s$/.exec(playlist)![1])
  expect((newest * 2) % 60).toBe(Math.floor(((Date.now() / 1000) % 60) / 2) * 2)
})
