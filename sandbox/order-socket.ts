import { WebSocketServer } from 'ws'
import { orderByCode } from './world'

/** Returns the status of an order for a message that asks for it. `undefined` as long as the order doesn't exist. */
function orderStatusResponseTo(message: string) {
  try {
    const { type, data } = JSON.parse(message)
    if (type !== 'QUERY_ORDER') return undefined
    const order = orderByCode(data?.orderCode)
    return order && JSON.stringify({ type, data: { orderCode: order.code, status: order.status } })
  } catch {
    return undefined
  }
}

const sockets = new WebSocketServer({ noServer: true, maxPayload: 10_000 })
sockets.on('connection', (socket) => {
  socket.on('message', (message) => {
    const response = orderStatusResponseTo(String(message))
    if (response) socket.send(response)
  })
  socket.on('error', () => socket.terminate())
})

type Upgrade = Parameters<WebSocketServer['handleUpgrade']>

export const openOrderSocket = (request: Upgrade[0], socket: Upgrade[1], head: Upgrade[2]) =>
  sockets.handleUpgrade(request, socket, head, (opened) => sockets.emit('connection', opened, request))
