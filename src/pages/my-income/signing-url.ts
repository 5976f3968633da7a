import { apiBaseUrl } from '@/utils/settings'

const hosts = (import.meta.env.VITE_SIGNING_HOSTS || '').split(/[\s,]+/).filter(Boolean)

/**
 * Whether the address belongs to our back end or to the payment provider. Members enter bank data on this page, so
 * other addresses are refused. The provider's hosts are set in `VITE_SIGNING_HOSTS`. Without this setting, any https
 * address is accepted.
 */
export function isAllowedSigningUrl(url: string) {
  if (!URL.canParse(url)) return false
  const { origin, protocol, host } = new URL(url)
  return origin === new URL(apiBaseUrl).origin || (protocol === 'https:' && (!hosts.length || hosts.includes(host)))
}
