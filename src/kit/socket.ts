/*
 * Wraps a browser WebSocket so that callers receive plain texts and PhoneError values instead of
 * DOM events. Connecting begins as soon as connectSocket is called.
 */
import { PhoneError } from './failure'

export interface Socket {
  onOpen(handler: () => void): void
  onMessage(handler: (text: string) => void): void
  onError(handler: (error: PhoneError) => void): void
  onClose(handler: () => void): void
  /** Sends a text. Rejects while there is no connection. */
  send(text: string): Promise<void>
  close(): void
}

export function connectSocket(url: string): Socket {
  const socket = new WebSocket(url)
  return {
    onOpen: (handler) => socket.addEventListener('open', () => handler()),
    onMessage: (handler) => socket.addEventListener('message', ({ data }) => handler(String(data))),
    onError: (handler) => socket.addEventListener('error', () => handler(new PhoneError('connectSocket:fail'))),
    onClose: (handler) => socket.addEventListener('close', () => handler()),
    async send(text) {
      // A WebSocket throws only while it is still connecting, and silently drops texts once it is
      // closing or closed. This check makes send reject in both cases.
      if (socket.readyState !== WebSocket.OPEN) throw new PhoneError('sendSocketMessage:fail not connected')
      socket.send(text)
    },
    close: () => socket.close(),
  }
}
