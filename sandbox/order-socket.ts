import { WebSocketServer } from 'ws'
import { orderOf } from './world'

/** Returns the status of an order for a message that asks for it. `undefined` as long as the order doesn't exist. */
function answerQuery(message: string) {
  try {
    const { type, data } = JSON.parse(message)
    if (type !== 'QUERY_ORDER') return undefined
    const order = orderOf(data?.orderCode)
    return order && JSON.stringify({ type, data: { orderCode: order.code, status: order.status } })
  } catch {
    return undefined
  }
}

const sockets = new WebSocketServer({ noServer: true, maxPayload: 10_000 })
sockets.on('connection', (socket) => {
  socket.on('message', (message) => {
    const answer = answerQuery(String(message))
    if (answer) socket.send(answer)
  })
  socket.on('error', () => socket.terminate())
})

type Upgrade = Parameters<WebSocketServer['handleUpgrade']>

export const openOrderSocket = (request: Upgrade[0], socket: Upgrade[1], head: Upgrade[2]) =>
  sockets.handleUpgrade(request, socket, head, (opened) => sockets.emit('connection', opened, request))
