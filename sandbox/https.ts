import type { Server } from 'node:http'
import { createServer } from 'node:https'
import type { Socket } from 'node:net'
import { networkInterfaces } from 'node:os'
import { certificateFor } from './certificate'

/** IPv4 addresses of this machine. Phones in the same network open the shop by them. */
export const localIpAddresses = Object.values(networkInterfaces())
  .flatMap((found) => found ?? [])
  .filter(({ family, internal }) => family === 'IPv4' && !internal)
  .map(({ address }) => address)

const tlsHandshakeByte = 0x16

/**
 * Lets the server accept http and https on the same port. Phones need https, since browsers encrypt fields only over
 * https or on localhost.
 */
export function acceptHttps(plain: Server) {
  const pem = certificateFor(localIpAddresses)
  const secure = createServer({ key: pem, cert: pem })
  for (const event of ['request', 'upgrade']) secure.on(event, (...args) => plain.emit(event, ...args))

  const [handleHttpConnection] = plain.listeners('connection')
  plain.off('connection', handleHttpConnection as () => void)
  plain.on('connection', (socket: Socket) => {
    socket.allowHalfOpen = false
    socket.on('error', () => socket.destroy())
    socket.once('data', (start) => {
      socket.pause()
      socket.unshift(start)
      if (start[0] === tlsHandshakeByte) return secure.emit('connection', socket) // the TLS server resumes the paused socket by itself
      handleHttpConnection.call(plain, socket)
      socket.resume()
    })
  })
}
