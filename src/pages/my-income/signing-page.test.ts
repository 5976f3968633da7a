/*
 * Checks which addresses count as signing pages, once with a configured host and once without.
 */
import { expect, test, vi } from 'vitest'

async function withHosts(hosts: string) {
  // The module reads the hosts while it loads, so the module cache is emptied and the setting
  // stubbed before each import.
  vi.resetModules()
  vi.stubEnv('VITE_SIGNING_HOSTS', hosts)
  return (await import('./signing-page')).isSigningPage
}
const isSigningPage = await withHosts('pay.example.com')

// The host is compared as a whole, so a name that merely starts with the configured one is
// refused.
test.each([
  [`${location.origin}/payment-web/agreement?key=1`, true],
  ['https://pay.example.com/sign', true],
  ['http://pay.example.com/sign', false],
  ['https://pay.example.com.evil.net/sign', false],
  ['javascript:alert(1)', false],
  ['', false],
])('only secure pages of the shop and the configured payment host open for signing: "%s"', (address, isFine) =>
  expect(isSigningPage(address)).toBe(isFine),
)

test('without a configured payment host, any https page opens for signing, but no http page', async () => {
  const isFine = await withHosts('')
  expect(['https://pay.example.com/sign', 'http://pay.example.com/sign'].map(isFine)).toEqual([true, false])
})
