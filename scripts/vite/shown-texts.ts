import type { Plugin } from 'vite'

const vuesOwn = /\btoDisplayString as _toDisplayString\b,?/

/**
 * Makes every template write its texts by `toShownText` in place of Vue's own function. Unknown amounts then appear
 * as "--" instead of "NaN".
 */
export const shownTexts = (): Plugin => ({
  name: 'shown-texts',
  transform: {
    filter: { id: /\.vue\b/, code: vuesOwn },
    handler: (code) =>
      `${code.replace(vuesOwn, '')}\nimport { toShownText as _toDisplayString } from '@/utils/shown-text'\n`,
  },
})
