/*
 * Passes each WebSocket upgrade to the order or live chat handler by its URL, and destroys other
 * sockets, since Node leaves them to the listener.
 */
import type { Server } from 'node:http'
import { openLiveSocket } from './live/live-chat'
import { openOrderSocket } from './order-socket'
import { isLiveSocket, isOrderSocket } from './service-path'

export const openSocket: typeof openOrderSocket = (request, socket, head) => {
  if (isOrderSocket(request.url)) openOrderSocket(request, socket, head)
  else if (isLiveSocket(request.url)) openLiveSocket(request, socket, head)
  else socket.destroy()
}

export const listenForSockets = (server: Pick<Server, 'on'>) => server.on('upgrade', openSocket)
