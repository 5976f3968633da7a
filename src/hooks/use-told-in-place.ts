import { watchEffect } from 'vue'
import { toldInPlace } from '@/kit/feedback'

/** For what draws a refusal in the place of what was asked for: the request client need not tell it, too. */
export function useToldInPlace(shown: () => string | false | undefined): void {
  watchEffect(() => {
    const refusal = shown()
    if (refusal) toldInPlace(refusal)
  })
}
