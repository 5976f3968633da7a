import { maskAccount } from '../identity'
import { refuse } from '../service'
import { ownFile } from '../uploads'

/** Numbers leave masked. One that comes back as it left is still the kept one. */
export function openNumber(text: unknown, kept = '') {
  const number = String(text ?? '')
  return kept && number === maskAccount(kept) ? kept : number
}

/** A form's picture in the private store, or the one that was there before. */
export function openPicture(link: unknown, owner: number, kept?: string) {
  if (!link) return ''
  const file = ownFile(link, owner) ?? (link === kept ? kept : undefined)
  if (!file) throw refuse('图片已失效，请重新上传')
  return file
}
