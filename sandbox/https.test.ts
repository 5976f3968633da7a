/*
 * Sends real requests to a temporary server that answers with whether the request's socket is
 * encrypted.
 */
import { once } from 'node:events'
import { createServer, get } from 'node:http'
import { get as getSecurely } from 'node:https'
import type { AddressInfo } from 'node:net'
import type { TLSSocket } from 'node:tls'
import { text } from 'node:stream/consumers'
import { expect, it } from 'vitest'
import { acceptHttps } from './https'

it('one port serves http and https, and marks only https requests as encrypted', async () => {
  const server = createServer(({ socket }, response) => response.end(String(!!(socket as TLSSocket).encrypted)))
  acceptHttps(server)
  // Port 0 lets the system choose a free port, which is read below.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  // `agent: false` opens a new connection per request, so the protocol is detected anew each time.
  // The certificate isn't verified.
  const options = { port, host: '127.0.0.1', rejectUnauthorized: false, agent: false } as const
  for (const [request, isSecure] of [[get, false] as const, [getSecurely, true] as const, [get, false] as const]) {
    const [response] = await once(request(options), 'response')
    expect(await text(response)).toBe(String(isSecure))
  }
  await new Promise((resolve) => server.close(resolve))
})
