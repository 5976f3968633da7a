import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { chatTenant, chatUrl } from '@/utils/settings'

/**
 * Returns the URL of the customer-service chat. It contains default settings and the params of the app's chat page,
 * which take precedence.
 */
export function chatUrlFor(query: object): string {
  const params = formHasValue({
    optionId: 4,
    time: 4,
    top_bar_flag: 1,
    title_flag: 3,
    source: 4,
    theme: minCache.get('theme') ? 'dark' : '',
    channelCode: minCache.get('appInfo')?.channelCodes,
    ...query,
  })
  const pairs = Object.entries(params).map(([name, value]) => {
    const text = typeof value === 'object' ? JSON.stringify(value) : String(value)
    return `${encodeURIComponent(name)}=${encodeURIComponent(text)}`
  })
  const separator = chatUrl.includes('?') ? '&' : '?'
  return [`${chatUrl}${separator}sysnum=${encodeURIComponent(chatTenant)}`, ...pairs].join('&')
}
