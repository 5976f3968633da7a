import { apiBaseUrl } from '@/utils/settings'

const hosts = (import.meta.env.VITE_SIGNING_HOSTS || '').split(/[\s,]+/)

/** Members type their bank's codes there: it must be the payment provider's own page, or our back end's. */
export function isSigningPage(address: string) {
  if (!URL.canParse(address)) return false
  const { origin, protocol, host } = new URL(address)
  return origin === new URL(apiBaseUrl).origin || (protocol === 'https:' && hosts.includes(host))
}
