import { maskAccount } from '../identity'
import { refuse } from '../service'
import { ownFileName } from '../uploads'

/**
 * Returns the number that a member has entered. If it is still the saved number with its hidden digits, returns the
 * saved number.
 */
export function restoreMaskedNumber(text: unknown, saved = '') {
  const number = String(text ?? '')
  return saved && number === maskAccount(saved) ? saved : number
}

/**
 * Returns the file name of a form's picture. Refuses all pictures except the member's own uploads and the picture that
 * was saved before.
 */
export function requireOwnPicture(link: unknown, owner: number, saved?: string) {
  if (!link) return ''
  const file = ownFileName(link, owner) ?? (link === saved ? saved : undefined)
  if (!file) throw refuse('图片已失效，请重新上传')
  return file
}
