import type { Server } from 'node:http'
import { createServer } from 'node:https'
import type { Socket } from 'node:net'
import { networkInterfaces } from 'node:os'
import { certificateFor } from './certificate'

/** This machine's, by which phones in its network reach it. */
export const addresses = Object.values(networkInterfaces())
  .flatMap((found) => found ?? [])
  .filter(({ family, internal }) => family === 'IPv4' && !internal)
  .map(({ address }) => address)

const tlsGreeting = 0x16

/** Browsers encrypt fields on localhost and over https alone, so phones need https. Both are spoken on the one port. */
export function speakHttps(plain: Server) {
  const pem = certificateFor(addresses)
  const secure = createServer({ key: pem, cert: pem })
  for (const event of ['request', 'upgrade']) secure.on(event, (...asked) => plain.emit(event, ...asked))

  const [speakHttp] = plain.listeners('connection')
  plain.off('connection', speakHttp as () => void)
  plain.on('connection', (socket: Socket) => {
    socket.allowHalfOpen = false
    socket.on('error', () => socket.destroy())
    socket.once('data', (start) => {
      socket.pause()
      socket.unshift(start)
      if (start[0] === tlsGreeting) return secure.emit('connection', socket) // TLS takes what has come by itself
      speakHttp.call(plain, socket)
      socket.resume()
    })
  })
}
