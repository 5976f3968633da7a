/*
 * Checks in a real TLS connection that a client accepts the generated certificate, and that
 * `certificateFor` returns a saved one only while it fits.
 */
import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { connect, createServer } from 'node:tls'
import { afterEach, expect, it, vi } from 'vitest'
import { certificateFor } from './certificate'

afterEach(() => void vi.useRealTimers())

it('a client that trusts the certificate accepts the connection', async () => {
  const pem = certificateFor(['127.0.0.1'])
  const server = createServer({ key: pem, cert: pem }, (socket) => socket.end()).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  // The certificate is signed with its own key, so the client has to get it as `ca`.
  const client = connect({ port, host: '127.0.0.1', ca: pem })
  await once(client, 'secureConnect')
  expect(client.authorized).toBe(true)
  client.destroy()
  server.close()
})

it('the certificate is reused until it expires or the computer has a new address', () => {
  const home = certificateFor(['192.168.1.5', '10.0.0.7'])
  // One of the two addresses is enough, since only the requested ones have to be covered.
  expect(certificateFor(['10.0.0.7'], home)).toBe(home)
  expect(certificateFor(['192.168.1.6'], home)).not.toBe(home)
  // The certificate ends after 365 days, but must be valid for another day to be reused.
  vi.useFakeTimers({ now: Date.now() + 365 * 24 * 3_600_000 })
  expect(certificateFor(['10.0.0.7'], home)).not.toBe(home)
})
