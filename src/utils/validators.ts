export const mobile = (text: string | number): boolean => /^1[3-9]\d{9}$/.test(String(text))

export const email = (text: string): boolean => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text)

/**
 * Whether the text can be a password: 8 to 20 characters without spaces, of at least two kinds. The kinds are digits,
 * letters and other signs.
 */
export function password(text: string): boolean {
  const kinds = [/\d/, /[a-z]/i, /[^\da-z]/i].filter((kind) => kind.test(text))
  return /^[!-~]{8,20}$/.test(text) && kinds.length > 1
}

export const hasChineseCharacters = (text: string): boolean => /\p{Script=Han}/u.test(text)

/** Removes spaces and Chinese characters from a typed password, since passwords can't contain them. */
export const removeForbiddenPasswordCharacters = (typed: string): string => typed.replace(/[\s\p{Script=Han}]/gu, '')

/**
 * Whether the text can be the name of a person or a station. A name has up to 20 letters, digits, Chinese characters or
 * dots as in 阿依古丽·买买提. The signs between "Z" and "a" in the character table, such as "_", are also accepted.
 */
export const isName = (text = ''): boolean => /^[\dA-z·\p{Script=Han}]{1,20}$/u.test(text)
