import { apiBaseUrl } from '@/utils/settings'

const hosts = (import.meta.env.VITE_SIGNING_HOSTS || '').split(/[\s,]+/).filter(Boolean)

/**
 * Whether the app may open this page for signing the payment provider's agreement. Members enter bank data there, so
 * only pages of our back end and of the hosts in `VITE_SIGNING_HOSTS` are allowed. Without this setting, any https URL
 * is accepted.
 */
export function isAllowedSigningUrl(url: string) {
  if (!URL.canParse(url)) return false
  const { origin, protocol, host } = new URL(url)
  return origin === new URL(apiBaseUrl).origin || (protocol === 'https:' && (!hosts.length || hosts.includes(host)))
}
