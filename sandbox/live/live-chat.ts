import { WebSocket, WebSocketServer } from 'ws'
import { sameId } from '@/utils/same-id'
import { isOnAir, isLivePaused, liveRooms, memberName, memberById, saveTablesSoon, type LiveRoom } from '../world'
import { nextBotMessage } from './bots'
import { isChatSignatureValid } from './signature'

interface Viewer {
  socket: WebSocket
  memberId?: number
  rooms: Set<LiveRoom['id']>
  /** Times of the viewer's latest messages, by type. They limit how often one viewer can send. */
  sentAt: Record<Message['type'], number[]>
  isAlive: boolean
}

type Fields = Record<string, any>
interface Message {
  type: 'text' | 'custom'
  from: string
  nick: string
  payload: Fields
}

const longestText = 50
const maxLikesPerMessage = 600 // as many as the fastest tapping gives in a minute
/**
 * Number of messages that a viewer may send within `span` ms. The limit for likes (`custom`) is higher than for texts,
 * since each slow tap on the like button sends a message.
 */
const rate = { text: 10, custom: 20, span: 5000 }

const viewers = new Set<Viewer>()

/**
 * Ids of the latest texts and likes. Phones send a message again after a lost connection, and it must count only once.
 */
const receivedIds = new Set<string>()
const maxReceivedIds = 5000
function isRepeatedMessage({ memberId }: Viewer, id: unknown) {
  if (!id) return false
  const key = `${memberId} ${String(id).slice(0, 40)}`
  if (receivedIds.has(key)) return true
  receivedIds.add(key)
  if (receivedIds.size > maxReceivedIds) receivedIds.delete(receivedIds.values().next().value!)
  return false
}
const viewersOf = ({ id }: LiveRoom) => [...viewers].filter(({ rooms }) => rooms.has(id))

/**
 * Number of members who watch the room. A member with several connections counts once, since a lost connection may stay
 * open for a while after the phone has connected again.
 */
export const watcherCountOf = (room: LiveRoom) => new Set(viewersOf(room).map(({ memberId }) => memberId)).size
/** Number of people in the room. `room.viewers` counts the host and the simulated viewers. */
export const peopleCountOf = (room: LiveRoom) => room.viewers + watcherCountOf(room)
/** Number of viewers that the cards of live rooms show. The host isn't counted. */
export const audienceCountOf = (room: LiveRoom) => peopleCountOf(room) - 1

const sendToViewer = ({ socket }: Viewer, content: object) => {
  if (socket.readyState === WebSocket.OPEN) socket.send(JSON.stringify(content))
}
function sendToRoom(room: LiveRoom, message: Message, from?: Viewer) {
  for (const viewer of viewersOf(room)) if (viewer !== from) sendToViewer(viewer, { messages: { list: [message] } })
}
/** Sends news of a room to everybody in it, such as the start of a pause or the number of likes. */
const sendStateToRoom = (room: LiveRoom, data: object) =>
  sendToRoom(room, { type: 'custom', from: '', nick: '', payload: { data: JSON.stringify(data) } })
function sendMemberCountToRoom(room: LiveRoom) {
  const list = [{ groupID: String(room.id), memberCount: peopleCountOf(room) }]
  for (const viewer of viewersOf(room)) sendToViewer(viewer, { groups: { list } })
}

class MessageRefused extends Error {}

const findRoom = (group: unknown) => liveRooms.find(({ id }) => sameId(id, group))
function joinedRoomOf(viewer: Viewer, group: unknown) {
  const room = findRoom(group)
  if (!room || !viewer.rooms.has(room.id)) throw new MessageRefused('你已离开直播间')
  return room
}

function assertWithinRateLimit({ sentAt }: Viewer, type: Message['type']) {
  const now = Date.now()
  const latest = sentAt[type].filter((time) => now - time < rate.span)
  if (latest.length >= rate[type]) throw new MessageRefused('发送太频繁，请稍后再试')
  sentAt[type] = [...latest, now]
}

/**
 * Handlers of the messages that phones send, by type. Only texts and likes are passed on to other viewers, since phones
 * would take any other message for the host's.
 */
const messageHandlers: Record<string, (viewer: Viewer, content: Fields) => string | void> = {
  login(viewer, { userId, userSig }) {
    const member = memberById(userId)
    if (!member || !isChatSignatureValid(member.id, userSig)) throw new MessageRefused('登录已失效')
    viewer.memberId = member.id
  },
  /** Ignores the profile that a phone sends, since the viewers' names come from their member records. */
  profile() {},
  join(viewer, { group }) {
    if (!viewer.memberId) throw new MessageRefused('请先登录')
    const room = findRoom(group)
    if (!room) throw new MessageRefused('直播间不存在')
    if (viewer.rooms.has(room.id)) return 'ALREADY_IN_GROUP'
    viewer.rooms.add(room.id)
    announcedStates.set(room.id, announcedStates.get(room.id) ?? roomStateOf(room))
    sendMemberCountToRoom(room)
    startWatchingRooms()
    return 'SUCCESS'
  },
  quit(viewer, { group }) {
    leaveRoom(viewer, joinedRoomOf(viewer, group))
  },
  text(viewer, { group, text, id }) {
    const room = joinedRoomOf(viewer, group)
    if (typeof text !== 'string' || !text.trim()) throw new MessageRefused('请输入内容')
    if (text.length > longestText) throw new MessageRefused(`最多输入${longestText}个字`)
    assertWithinRateLimit(viewer, 'text')
    if (isRepeatedMessage(viewer, id)) return
    sendToRoom(room, { type: 'text', ...senderOf(viewer), payload: { text } }, viewer)
  },
  custom(viewer, { group, data }) {
    const room = joinedRoomOf(viewer, group)
    const { type, likeCount, praiseId } = JSON.parse(String(data))
    const likes = Number(likeCount) || 1
    if (type !== 'praise' || !Number.isInteger(likes) || likes < 1 || likes > maxLikesPerMessage)
      throw new MessageRefused('消息无效')
    assertWithinRateLimit(viewer, 'custom')
    if (isRepeatedMessage(viewer, praiseId)) return
    room.likes += likes
    saveTablesSoon()
    const payload = { data: JSON.stringify({ type, likeCount: likes }), description: '', extension: '' }
    sendToRoom(room, { type: 'custom', ...senderOf(viewer), payload }, viewer)
  },
  logout(viewer) {
    leaveAllRooms(viewer)
    viewer.memberId = undefined
  },
}

const senderOf = ({ memberId }: Viewer) => ({ from: String(memberId), nick: memberName(memberId) })

function leaveRoom(viewer: Viewer, room: LiveRoom) {
  viewer.rooms.delete(room.id)
  sendMemberCountToRoom(room)
}
function leaveAllRooms(viewer: Viewer) {
  for (const room of liveRooms) if (viewer.rooms.has(room.id)) leaveRoom(viewer, room)
}

function handleMessage(viewer: Viewer, text: string) {
  let n: unknown
  try {
    const message = JSON.parse(text) as Fields
    n = message.n
    const handlerName = Object.keys(messageHandlers).find((name) => message[name])
    if (!handlerName) throw new MessageRefused('消息无效')
    const status = messageHandlers[handlerName](viewer, message[handlerName])
    sendToViewer(viewer, { re: n, ok: true, ...(status && { status }) })
  } catch (error) {
    sendToViewer(viewer, { re: n, ok: false, message: error instanceof MessageRefused ? error.message : '消息无效' })
  }
}

const sockets = new WebSocketServer({ noServer: true, maxPayload: 4000 })
sockets.on('connection', (socket) => {
  const viewer: Viewer = { socket, rooms: new Set(), sentAt: { text: [], custom: [] }, isAlive: true }
  viewers.add(viewer)
  socket.on('message', (text) => handleMessage(viewer, String(text)))
  socket.on('pong', () => (viewer.isAlive = true))
  socket.on('error', () => socket.terminate())
  socket.on('close', () => {
    viewers.delete(viewer)
    leaveAllRooms(viewer)
  })
})

type Upgrade = Parameters<WebSocketServer['handleUpgrade']>
export const openLiveSocket = (request: Upgrade[0], socket: Upgrade[1], head: Upgrade[2]) =>
  sockets.handleUpgrade(request, socket, head, (opened) => sockets.emit('connection', opened, request))

/** Returns the part of a room's state whose changes are announced to the viewers. */
const roomStateOf = (room: LiveRoom) => ({
  stage: isLivePaused(room) ? 'pause' : isOnAir(room) ? 'start' : 'end',
  goods: room.productIds.join(),
})
/** State of each watched room, as last announced to its viewers. */
const announcedStates = new Map<LiveRoom['id'], ReturnType<typeof roomStateOf>>()

let seconds = 0
let watching: NodeJS.Timeout | undefined
const startWatchingRooms = () => (watching ??= setInterval(sendNewsToAllRooms, 1000).unref())

/**
 * Informs the viewers of each room about changes, and drops lost connections. Called every second while phones are
 * connected.
 */
function sendNewsToAllRooms() {
  seconds++
  for (const room of liveRooms) {
    if (viewersOf(room).length) sendNewsToRoom(room)
    else announcedStates.delete(room.id)
  }
  if (seconds % 5 === 0) dropLostConnections()
  if (viewers.size) return
  clearInterval(watching)
  watching = undefined
}

function sendNewsToRoom(room: LiveRoom) {
  const state = roomStateOf(room)
  const before = announcedStates.get(room.id) ?? state
  announcedStates.set(room.id, state)
  if (state.stage !== before.stage) sendStateToRoom(room, { type: state.stage })
  if (state.goods !== before.goods)
    sendStateToRoom(room, { type: 'getLiveProductNum', productNum: room.productIds.length })
  // The number of likes or viewers is sent even if it hasn't changed, since phones take a long silence for a lost
  // connection.
  if (seconds % 8 === 0) sendStateToRoom(room, { type: 'liveData', liveData: { praiseCount: room.likes } })
  else if (seconds % 4 === 0)
    sendStateToRoom(room, { type: 'liveData', liveData: { currentMemberCount: peopleCountOf(room) } })
  const bot = state.stage === 'start' && nextBotMessage(room)
  if (!bot) return
  sendToRoom(room, { type: 'text', from: String(bot.id), nick: bot.nickname, payload: { text: bot.text } })
  if (!bot.comes) return
  room.viewers += bot.comes
  sendMemberCountToRoom(room)
}

function dropLostConnections() {
  for (const viewer of viewers) {
    if (!viewer.isAlive) viewer.socket.terminate()
    viewer.isAlive = false
    viewer.socket.ping()
  }
}
