export const mobile = (text: string | number): boolean => /^1[3-9]\d{9}$/.test(String(text))

export const email = (text: string): boolean => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text)

/** 8 to 20 visible signs of at least two kinds: digits, letters, others. */
export function password(text: string): boolean {
  const kinds = [/\d/, /[a-z]/i, /[^\da-z]/i].filter((kind) => kind.test(text))
  return /^[!-~]{8,20}$/.test(text) && kinds.length > 1
}

/** What a field for passwords takes. */
export const passwordSigns = (typed: string): string => typed.replace(/[\s\u4e00-\u9fa5]/g, '')

/** Names of captains and of their stations: up to 20 letters, digits, Chinese signs, or the signs between "Z" and "a". */
export const isCaptainText = (text = ''): boolean => /^[\dA-z\u4e00-\u9f5a]{1,20}$/.test(text)
