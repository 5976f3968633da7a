import type { Config, DOMPurify } from 'dompurify'
import { shallowRef } from 'vue'
import { ratioInUrl } from './picture-url'

const allowed: Config = {
  ALLOWED_TAGS: (
    'a b blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6 hr i ' +
    'img ins li ol p pre s section small source span strong sub sup table tbody td tfoot th thead tr u ul video'
  ).split(' '),
  ALLOWED_ATTR: (
    'align alt border bgcolor cellpadding cellspacing colspan color controls height href poster rowspan size src style ' +
    'title valign width'
  ).split(' '),
  ALLOW_DATA_ATTR: false,
}

const cleaner = shallowRef<DOMPurify>()
let loading: Promise<void> | undefined

async function loadPurifier() {
  try {
    const { default: purify } = await import('dompurify')
    purify.addHook('afterSanitizeAttributes', (element) => {
      // Opens links in a new window, since they would otherwise replace the app.
      if (element.tagName === 'A') element.setAttribute('target', '_blank')
      // Adds https to addresses without a protocol. They would otherwise get the protocol of the page, which isn't a
      // web protocol on iPhones.
      for (const attribute of element.attributes) attribute.value = attribute.value.replace(/^\/\//, 'https://')
      // Reserves the picture's place before the picture is loaded.
      const ratio = element instanceof HTMLImageElement && ratioInUrl(element.getAttribute('src'))
      if (ratio) element.style.aspectRatio = `auto ${ratio}`
    })
    cleaner.value = purify
  } catch (error) {
    console.error('clean-html', error)
    loading = undefined // the next call loads the cleaner again
  }
}

/**
 * Removes everything from the server's HTML that could run code. The result is empty until the cleaner has loaded. Then
 * the template or computed value that has called this function updates itself. Plain texts don't need the cleaner, so
 * that messages appear at once, even without a network.
 */
export function cleanHtml(markup: string | null | undefined): string {
  if (!markup) return ''
  if (!/<(?!br ?\/?>)|&/.test(markup)) return markup
  if (!cleaner.value) loading ??= loadPurifier()
  return cleaner.value?.sanitize(markup, allowed) ?? ''
}
