import type { Plugin } from 'vite'

const listenerCall = /(function callWithAsyncErrorHandling\([\s\S]*?\b)res\.catch\(/

/**
 * Lets Vue pass the promise of each event listener to `markTappedButton`, which shows the tapped button as busy. Vue
 * itself offers no way to learn of these promises: `emit` returns nothing.
 */
export const busyButtons = (): Plugin => ({
  name: 'busy-buttons',
  transform: {
    filter: { code: 'function callWithAsyncErrorHandling(' },
    handler(code) {
      if (!listenerCall.test(code)) this.error('This version of Vue calls listeners in another way: adapt busyButtons')
      return `import { markTappedButton } from '@/kit/busy-buttons'
${code.replace(listenerCall, '$1markTappedButton(res, type).catch(')}`
    },
  },
})
