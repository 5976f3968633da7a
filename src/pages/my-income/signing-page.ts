import { apiBaseUrl } from '@/utils/settings'

const hosts = (import.meta.env.VITE_SIGNING_HOSTS || '').split(/[\s,]+/).filter(Boolean)

/**
 * Members type their bank's codes there: it must be our back end's page or the payment provider's, whose hosts the build
 * may name.
 */
export function isSigningPage(address: string) {
  if (!URL.canParse(address)) return false
  const { origin, protocol, host } = new URL(address)
  return origin === new URL(apiBaseUrl).origin || (protocol === 'https:' && (!hosts.length || hosts.includes(host)))
}
