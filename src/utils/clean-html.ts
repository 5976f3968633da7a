import type { Config, DOMPurify } from 'dompurify'
import { shallowRef } from 'vue'
import { addressRatio } from './picture-address'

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

async function load() {
  try {
    const { default: purify } = await import('dompurify')
    purify.addHook('afterSanitizeAttributes', (element) => {
      // A link must not replace the app.
      if (element.tagName === 'A') element.setAttribute('target', '_blank')
      // An address without its protocol would get that of a phone's page, which isn't the web's.
      for (const attribute of element.attributes) attribute.value = attribute.value.replace(/^\/\//, 'https://')
      // A picture has its room before it comes.
      const ratio = element instanceof HTMLImageElement && addressRatio(element.getAttribute('src'))
      if (ratio) element.style.aspectRatio = `auto ${ratio}`
    })
    cleaner.value = purify
  } catch (error) {
    console.error('clean-html', error)
    loading = undefined // the next text tries again
  }
}

/**
 * Markup of the server without anything that could act. Use it in a template or a computed value: the cleaner is
 * fetched with the first markup, which is empty until then and drawn by itself afterwards. Text with nothing but
 * line breaks needs no cleaner: neither a message about the lost network nor a question must wait for one.
 */
export function cleanHtml(markup: string | null | undefined): string {
  if (!markup) return ''
  if (!/<(?!br ?\/?>)|&/.test(markup)) return markup
  if (!cleaner.value) loading ??= load()
  return cleaner.value?.sanitize(markup, allowed) ?? ''
}
