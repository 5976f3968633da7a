import { toDisplayString } from 'vue'

/** What a template shows. A sum with something in it that isn't known, such as a word in the place of an amount, isn't either. */
export function shownText(value: unknown): string {
  const text = toDisplayString(value)
  return text.includes('NaN') ? text.replace(/\bNaN\b/g, '--') : text
}
