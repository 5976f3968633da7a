/*
 * Tests `isAllowedSigningUrl` under two settings, one that names a payment host and one that names
 * none.
 */
import { expect, test, vi } from 'vitest'

async function loadCheckForHosts(hosts: string) {
  // Without the reset, the second import would return the cached module, which still has the hosts
  // of the first.
  vi.resetModules()
  vi.stubEnv('VITE_SIGNING_HOSTS', hosts)
  return (await import('./signing-url')).isAllowedSigningUrl
}
const isSigningPage = await loadCheckForHosts('pay.example.com')

// The first address passes by its origin, though its host isn't in the configured list; the
// payment host also needs https.
test.each([
  [`${location.origin}/payment-web/agreement?key=1`, true],
  ['https://pay.example.com/sign', true],
  ['http://pay.example.com/sign', false],
  ['https://pay.example.com.evil.net/sign', false],
  ['javascript:alert(1)', false],
  ['', false],
])('only secure pages of the shop and the configured payment host open for signing: "%s"', (url, isAllowed) =>
  expect(isSigningPage(url)).toBe(isAllowed),
)

test('without a configured payment host, any https page opens for signing, but no http page', async () => {
  const isAllowed = await loadCheckForHosts('')
  expect(['https://pay.example.com/sign', 'http://pay.example.com/sign'].map(isAllowed)).toEqual([true, false])
})
