export const mobile = (text: string | number): boolean => /^1[3-9]\d{9}$/.test(String(text))

export const email = (text: string): boolean => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text)

/** 8 to 20 visible signs of at least two kinds: digits, letters, others. */
export function password(text: string): boolean {
  const kinds = [/\d/, /[a-z]/i, /[^\da-z]/i].filter((kind) => kind.test(text))
  return /^[!-~]{8,20}$/.test(text) && kinds.length > 1
}

export const hasHan = (text: string): boolean => /\p{Script=Han}/u.test(text)

/** What a field for passwords takes. */
export const passwordSigns = (typed: string): string => typed.replace(/[\s\p{Script=Han}]/gu, '')

/**
 * The name of a person or a station: up to 20 letters, digits, Chinese signs, or the signs between "Z" and "a". A dot
 * stands within names such as 阿依古丽·买买提.
 */
export const isName = (text = ''): boolean => /^[\dA-z·\p{Script=Han}]{1,20}$/u.test(text)
