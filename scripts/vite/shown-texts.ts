import type { Plugin } from 'vite'

const vuesOwn = /\btoDisplayString as _toDisplayString\b,?/

/** Lets every template write its texts by `src/utils/shown-text.ts`: no page has to think of it. */
export const shownTexts = (): Plugin => ({
  name: 'shown-texts',
  transform: {
    filter: { id: /\.vue\b/, code: vuesOwn },
    handler: (code) =>
      `${code.replace(vuesOwn, '')}\nimport { shownText as _toDisplayString } from '@/utils/shown-text'\n`,
  },
})
