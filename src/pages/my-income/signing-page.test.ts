import { expect, test, vi } from 'vitest'

vi.stubEnv('VITE_SIGNING_HOSTS', 'pay.example.com')
const { isSigningPage } = await import('./signing-page')

test.each([
  [`${location.origin}/payment-web/agreement?key=1`, true],
  ['https://pay.example.com/sign', true],
  ['http://pay.example.com/sign', false],
  ['https://pay.example.com.evil.net/sign', false],
  ['javascript:alert(1)', false],
  ['', false],
])('%s', (address, isFine) => expect(isSigningPage(address)).toBe(isFine))
