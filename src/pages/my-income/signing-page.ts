import { apiBaseUrl } from '@/utils/settings'

const hosts = (import.meta.env.VITE_SIGNING_HOSTS || '').split(/[\s,]+/)

/** Members type their bank's codes there: it must be the payment provider's own page, or our back end's. */
export function isSigningPage(address: string) {
  const url = URL.parse(address)
  return !!url && (url.origin === new URL(apiBaseUrl).origin || (url.protocol === 'https:' && hosts.includes(url.host)))
}
