import { toDisplayString } from 'vue'

/**
 * Returns the text that a template shows for a value. `NaN` is shown as "--", since it stands for an unknown amount, or
 * for a sum with an unknown amount in it.
 */
export function toShownText(value: unknown): string {
  const text = toDisplayString(value)
  return text.includes('NaN') ? text.replace(/\bNaN\b/g, '--') : text
}
