/*
 * Runs the live chat against a simulated socket, with fake timers in place of real waiting. Each
 * test queues its connections, starts the chat with `imInit`, and then plays the server: it opens
 * the connection, pushes messages, or stops answering. The checks compare the requests that the
 * server received with what the chat's handlers were given. Between these steps, pending promises
 * must be flushed, since signing, logging in and joining are asynchronous.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { connectSocket } from '@/kit/socket'
import { imInit } from './live-chat'

vi.mock('@/kit/socket')

/**
 * Simulates the chat server for the next connection. `receivedRequests` collects the requests that the server receives.
 */
function mockConnection() {
  const receivedRequests: Record<string, any>[] = []
  // Holds the handlers that the chat registers, so that a test can trigger socket events itself.
  const on: Record<string, (text?: any) => void> = {}
  const connection = {
    receivedRequests,
    on,
    refuses: '',
    isSilent: false,
    receiveMessage: (message: object) => on.message(JSON.stringify(message)),
    close: vi.fn(),
  }
  // Connections are handed out in the order in which they were mocked, one for each call of
  // `connectSocket`. They must therefore be mocked before the chat asks for them.
  vi.mocked(connectSocket).mockReturnValueOnce({
    onOpen: (handler) => void (on.open = handler),
    onMessage: (handler) => void (on.message = handler),
    onError: () => {},
    onClose: (handler) => void (on.close = handler),
    async send(text) {
      const request = JSON.parse(text)
      receivedRequests.push(request)
      // `refuses` names a request type. A request with that key is answered with `ok: false` and
      // this text.
      const message = request[connection.refuses] && '太频繁'
      // The answer comes in a microtask, after `send` has returned, and repeats the request's
      // number `n` as `re`.
      if (!connection.isSilent)
        queueMicrotask(() => connection.receiveMessage({ re: request.n, ok: !message, message }))
    },
    close: connection.close,
  })
  return connection
}
/**
 * Relies on the key order of a request: its type must be the second key.
 */
const requestTypesOf = ({ receivedRequests }: ReturnType<typeof mockConnection>) =>
  receivedRequests.map((request) => Object.keys(request)[1])

/**
 * The number in the signature counts the calls, so a test can tell whether a connection used a new
 * one.
 */
const sign = vi.fn(async () => ({ userId: 7, userSig: `sig-${sign.mock.calls.length}` }))
const chatOptions = () => ({
  roomId: 8001,
  sign,
  textMessageReceivedHandle: vi.fn(),
  customMessageReceivedHandle: vi.fn(),
  groupListUpdate: vi.fn(),
})
const waitForUpdates = () => vi.advanceTimersByTimeAsync(0)

beforeEach(() => {
  vi.useFakeTimers()
  // Also drops connections that an earlier test queued but didn't use, and resets the call count
  // that the last test checks.
  vi.mocked(connectSocket).mockReset()
  sign.mockClear()
})

test('the live chat passes on messages, states and viewer counts, and shows a sender without a name by their id', async () => {
  const connection = mockConnection()
  const handlers = chatOptions()
  imInit(handlers)
  // Lets the signature arrive. Until then, the chat hasn't registered its handlers on the
  // connection.
  await waitForUpdates()
  connection.on.open()
  await waitForUpdates()
  expect(requestTypesOf(connection)).toEqual(['login', 'join'])
  const customMessage = (record: object) => ({ type: 'custom', from: '', payload: { data: JSON.stringify(record) } })
  connection.receiveMessage({
    messages: {
      list: [
        { type: 'text', from: '9', nick: '', payload: { text: '一' } },
        { type: 'text', from: '8', nick: '小满', payload: { text: '二' } },
        { type: 'custom', from: '', payload: { data: '{broken' } },
        { type: 'custom', from: '', payload: { data: '', description: '' } },
        { type: 'text', from: '8', nick: '123', payload: { text: '007' } },
        customMessage({ type: 'pause' }),
      ],
    },
  })
  connection.receiveMessage({
    groups: {
      list: [
        { groupID: '8002', memberCount: 1 },
        { groupID: '8001', memberCount: 5 },
      ],
    },
  })
  // A nickname or text made of digits must stay a string: `007` may not become 7.
  expect(handlers.textMessageReceivedHandle.mock.calls).toEqual([
    [{ nickname: '9', text: '一' }],
    [{ nickname: '小满', text: '二' }],
    [{ nickname: '123', text: '007' }],
  ])
  // The pause message follows one with broken JSON, so this also shows that a bad message doesn't
  // stop those after it.
  expect(handlers.customMessageReceivedHandle).toHaveBeenLastCalledWith({ type: 'pause' })
  // Only the group of this room, 8001, is passed on. The server sends its id as a string, although
  // `roomId` is a number.
  expect(handlers.groupListUpdate.mock.calls).toEqual([[{ groupID: '8001', memberCount: 5 }]])
})

test('a silent chat connection is replaced by a new one, and its late messages are ignored', async () => {
  const [first, second] = [mockConnection(), mockConnection()]
  const handlers = chatOptions()
  const chat = imInit(handlers)
  await waitForUpdates()
  first.on.open()
  await waitForUpdates()
  // The test pushes no message during these 12 seconds, by the end of which the chat must have
  // closed the connection.
  await vi.advanceTimersByTimeAsync(12_000)
  expect(first.close).toHaveBeenCalled()
  await expect(chat.sendTextMessage('在吗')).rejects.toThrow('not connected')
  await vi.advanceTimersByTimeAsync(1000)
  second.on.open()
  await waitForUpdates()
  // The new connection logs in with a second signature instead of reusing `sig-1`.
  expect(second.receivedRequests[0]).toMatchObject({ login: { userSig: 'sig-2' } })
  first.receiveMessage({ messages: { list: [{ type: 'text', from: '9', payload: { text: '旧' } }] } })
  expect(handlers.textMessageReceivedHandle).not.toHaveBeenCalled()
  await chat.sendTextMessage('在')
  expect(second.receivedRequests.at(-1)).toMatchObject({ text: { group: '8001', text: '在' } })

  second.isSilent = true
  // The error is caught at once, because the promise is rejected while the timers advance, before
  // the test awaits it.
  const failure = chat.sendTextMessage('听得到吗').catch((error) => error)
  await vi.advanceTimersByTimeAsync(4900)
  expect(await failure).toMatchObject({ errMsg: 'live-chat:fail not connected' })
  second.isSilent = false
  await chat.sendTextMessage('听得到吗')
  const [firstRequest, repeatedRequest] = second.receivedRequests.slice(-2)
  expect([repeatedRequest.text, firstRequest.text.text]).toEqual([firstRequest.text, '听得到吗']) // with the same id, the server counts the message once

  second.refuses = 'text'
  await expect(chat.sendTextMessage('又来')).rejects.toMatchObject({ message: '太频繁' })
})

test('if the chat refuses a viewer, sending a message shows the reason until a later connection succeeds', async () => {
  const [first, second] = [mockConnection(), mockConnection()]
  const refused = vi.fn()
  // This refusal comes before any connection is made, so `first` remains queued for the next
  // attempt.
  sign.mockRejectedValueOnce({ code: '1', message: '您已被禁言' })
  first.refuses = 'login'
  const chat = imInit({ ...chatOptions(), refused })
  await waitForUpdates()
  await expect(chat.sendTextMessage('在吗')).rejects.toMatchObject({ message: '您已被禁言' })
  await vi.advanceTimersByTimeAsync(1000)
  first.on.open()
  await waitForUpdates()
  await expect(chat.sendTextMessage('在吗')).rejects.toMatchObject({ message: '太频繁' })
  await vi.advanceTimersByTimeAsync(2000)
  second.on.open()
  await waitForUpdates()
  await chat.sendTextMessage('在吗')
  // The final `undefined` clears the reason once a connection succeeds.
  expect(refused.mock.calls).toEqual([['您已被禁言'], ['太频繁'], [undefined]])
})

test('leaving the live room closes the chat, and a late signature doesn’t open it again', async () => {
  const connection = mockConnection()
  const chat = imInit(chatOptions())
  await waitForUpdates()
  connection.on.open()
  await waitForUpdates()
  const leaving = chat.leaveRoom()
  await waitForUpdates()
  await leaving
  expect(requestTypesOf(connection).slice(-2)).toEqual(['quit', 'logout'])
  expect(connection.close).toHaveBeenCalled()

  // Leaves without flushing promises first, so the signature is still pending.
  const lateChat = imInit(chatOptions())
  await lateChat.leaveRoom()
  await vi.advanceTimersByTimeAsync(60_000)
  // The one call belongs to the first chat. Even a minute later, the second hasn't connected.
  expect(connectSocket).toHaveBeenCalledTimes(1)
})
