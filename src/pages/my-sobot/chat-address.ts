import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { chatTenant, chatUrl } from '@/utils/settings'

/** The chat company's page, with what it shall know: our own marks, and whatever the opened page was given. */
export function chatAddress(query: object): string {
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
  const sign = chatUrl.includes('?') ? '&' : '?'
  return [`${chatUrl}${sign}sysnum=${encodeURIComponent(chatTenant)}`, ...pairs].join('&')
}
