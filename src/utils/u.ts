import type { ComponentPublicInstance } from 'vue'
import { showToast } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { formatTime } from './server-time'
import { addUnit } from './theme'
import { email, mobile } from './validators'

/**
 * Parts of the date formats that `timeFormat` accepts, with the same parts for `formatTime`. Here, "mm" is the month
 * and "MM" are the minutes. Everywhere else in the app, it is the other way round.
 */
const tokens: Record<string, string> = { yyyy: 'YYYY', mm: 'MM', dd: 'DD', hh: 'HH', MM: 'mm' }

function jsonString(text: unknown): boolean {
  try {
    const value: unknown = JSON.parse(text as string)
    return typeof value === 'object' && value !== null
  } catch {
    return false
  }
}

/** Small helpers that templates can use without an import. */
export const $u = {
  timeFormat: (value: string | number | Date, format = 'yyyy-mm-dd') =>
    formatTime(
      value,
      format.replace(/yyyy|mm|dd|hh|MM/g, (token) => tokens[token]),
    ),

  test: { mobile, email, jsonString },

  addUnit,

  colorToRgba(color: string, opacity: number) {
    const [red, green, blue] = [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16))
    return `rgba(${red}, ${green}, ${blue}, ${opacity})`
  },

  guid: (length = 32) =>
    Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => (byte % 36).toString(36)).join(''),

  /** Returns the parent of the component that is passed as `this`. */
  $parent(this: ComponentPublicInstance) {
    return this.$parent
  },

  toast: (title: string) => showToast({ title }),

  route({ type }: { type: 'back' }) {
    if (type === 'back') router.back()
  },
}
