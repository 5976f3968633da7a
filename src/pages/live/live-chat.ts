import type { ChatResponse, ChatNews, ChatRequest, LiveCustomMessage } from '@/api/live-chat'
import type { Id } from '@/api/types'
import { PhoneError } from '@/kit/failure'
import { connectSocket, type Socket } from '@/kit/socket'
import { logUnlessRefused, refusalTextOf } from '@/utils/failures'
import { joinUrl } from '@/utils/join-url'
import { pause } from '@/utils/pause'
import { parseRecord } from '@/utils/request/json-text'
import { accessDomain } from '@/utils/request/min-request'
import { apiBaseUrl } from '@/utils/settings'

export interface LiveChatLine {
  nickname: string
  text: string
  isOwn?: boolean
}

interface Options {
  SDKAppID?: Id
  roomId: Id
  /** Returns the signature for logging in to the chat. Called before each connection, since signatures expire soon. */
  sign: () => Promise<{ userId: Id; userSig: string; nickname?: string }>
  /** Called each time the member has joined the chat, including after a lost connection. */
  joined?: () => void
  /**
   * Called with the server's reason if the server refuses to let the member in. Called without a reason once the member
   * has joined, or if the server can't be reached.
   */
  refused?: (reason?: string) => void
  textMessageReceivedHandle: (line: LiveChatLine) => void
  customMessageReceivedHandle: (message: Partial<LiveCustomMessage>) => void
  groupListUpdate: (group: { memberCount?: number }) => void
}

const chatUrl = () => joinUrl(accessDomain() ?? apiBaseUrl, '/live-web/im').replace(/^http/, 'ws')

/** Time in ms after which a silent connection counts as lost. The server normally sends something every few seconds. */
const longestSilence = 12_000
const longestPause = 5000
/** Longest wait for the response to a chat message, in ms. */
const responseTimeout = 4500

const notConnectedError = () => new PhoneError('live-chat:fail not connected')

/** Joins the chat of a live stream. After each lost connection, joins again until `leaveRoom` is called. */
export function imInit(options: Options) {
  const group = String(options.roomId)
  const waitingRequests = new Map<number, { resolve: () => void; reject: (error: unknown) => void }>()
  let socket: Socket | undefined
  let isJoined = false
  let isLeft = false
  let requestCount = 0
  /**
   * Last message whose response was lost. If the viewer sends the same text again, the message keeps its id, so that
   * the server counts it once.
   */
  let unconfirmedMessage: { text: string; id: string } | undefined
  let refusal: string | undefined
  let reconnectPause = 500
  let silenceTimer: ReturnType<typeof setTimeout>
  let reconnectTimer: ReturnType<typeof setTimeout>

  async function connect() {
    try {
      const signature = await options.sign()
      if (!isLeft) openConnection(signature)
    } catch (error) {
      logUnlessRefused('live-chat', error)
      reportRefusal(error)
      reconnectLater()
    }
  }
  function reportRefusal(error?: unknown) {
    refusal = refusalTextOf(error)
    options.refused?.(refusal)
  }
  function reconnectLater() {
    if (isLeft) return
    reconnectPause = Math.min(2 * reconnectPause, longestPause)
    reconnectTimer = setTimeout(connect, reconnectPause)
  }

  function openConnection({ userId, userSig, nickname }: Awaited<ReturnType<Options['sign']>>) {
    const opened = connectSocket(chatUrl())
    socket = opened
    restartSilenceTimer()
    opened.onOpen(async () => {
      try {
        await sendRequest({ login: { appId: options.SDKAppID, userId: String(userId), userSig } })
        if (nickname) await sendRequest({ profile: { nick: nickname } })
        await sendRequest({ join: { group } })
      } catch (error) {
        if (socket !== opened) return
        reportRefusal(error)
        return closeAndReconnect()
      }
      if (isLeft) return
      isJoined = true
      reportRefusal()
      reconnectPause = 500
      options.joined?.()
    })
    opened.onMessage((text) => {
      if (socket !== opened) return
      restartSilenceTimer()
      handleMessage(text)
    })
    opened.onClose(() => socket === opened && closeAndReconnect())
  }

  function restartSilenceTimer() {
    clearTimeout(silenceTimer)
    silenceTimer = setTimeout(closeAndReconnect, longestSilence)
  }
  function closeConnection() {
    const closed = socket
    socket = undefined
    isJoined = false
    clearTimeout(silenceTimer)
    closed?.close()
    for (const { reject } of waitingRequests.values()) reject(notConnectedError())
    waitingRequests.clear()
  }
  function closeAndReconnect() {
    closeConnection()
    reconnectLater()
  }

  function sendRequest(request: ChatRequest) {
    const n = ++requestCount
    return new Promise<void>((resolve, reject) => {
      if (!socket) return reject(notConnectedError())
      waitingRequests.set(n, { resolve, reject })
      socket.send(JSON.stringify({ n, ...request })).catch(reject)
    })
  }

  function handleMessage(text: string) {
    const { re, ok, message, messages, groups } = parseRecord<Partial<ChatResponse> & ChatNews>(text) ?? {}
    if (re) {
      const request = waitingRequests.get(re)
      waitingRequests.delete(re)
      if (ok) request?.resolve()
      else request?.reject({ message })
    }
    if (isLeft) return
    for (const { type, from, nick, payload = {} } of messages?.list ?? []) {
      if (type === 'text') options.textMessageReceivedHandle({ nickname: nick || from, text: payload.text ?? '' })
      else if (payload.data) options.customMessageReceivedHandle(parseRecord(payload.data) ?? {})
    }
    for (const found of groups?.list ?? []) if (found.groupID === group) options.groupListUpdate(found)
  }

  void connect()

  return {
    /**
     * Sends a chat message. Rejects if it is refused, with the server's reason, or if there is no response. In the
     * second case, the message may still have arrived.
     */
    async sendTextMessage(text: string): Promise<void> {
      if (!isJoined) throw refusal ? { message: refusal } : notConnectedError()
      const line =
        unconfirmedMessage?.text === text ? unconfirmedMessage : { text, id: `${Date.now()}${Math.random()}` }
      unconfirmedMessage = undefined
      try {
        await Promise.race([
          sendRequest({ text: { group, ...line } }),
          pause(responseTimeout).then(() => Promise.reject(notConnectedError())),
        ])
      } catch (error) {
        if (error instanceof PhoneError) unconfirmedMessage = line
        throw error
      }
    },
    /**
     * Sends a message such as a number of likes. Returns `true` if the server has responded, even with a refusal.
     * Returns `false` if the message may not have arrived.
     */
    async sendCustomMessage(message: LiveCustomMessage): Promise<boolean> {
      if (!isJoined) return false
      try {
        await sendRequest({ custom: { group, data: JSON.stringify(message) } })
      } catch (error) {
        logUnlessRefused('live-chat', error)
        return !(error instanceof PhoneError)
      }
      return true
    },
    async leaveRoom(): Promise<void> {
      isLeft = true
      clearTimeout(reconnectTimer)
      if (isJoined) await Promise.race([quitAndLogOut(), pause(2000)])
      closeConnection()
    },
  }

  async function quitAndLogOut() {
    await sendRequest({ quit: { group } })
      .then(() => sendRequest({ logout: {} }))
      .catch((error) => logUnlessRefused('live-chat', error))
  }
}

export type LiveChat = ReturnType<typeof imInit>
