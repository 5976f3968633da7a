import { computed, ref } from 'vue'
import type { scannedPaperTypes } from '@/api/codes/earning'
import { cardAnalysis, type CardAnalysis } from '@/api/maker'
import type { UploadFields } from '@/api/upload'
import { formatMobile } from '@/components/form/format-number'
import { newestOnly } from '@/utils/newest-only'

/**
 * Upload settings for pictures of papers, such as identity cards. Forms can replace some of them, such as `maxSize`.
 */
export const privateUploadSettings = {
  formData: { isPrivate: 1 } satisfies UploadFields,
  maxCount: 1,
  multiple: false,
  maxSize: 10_485_760,
  limitImageType: ['png', 'jpg', 'jpeg', 'webp'],
  showProgress: false,
  showDeleteModal: false,
  showDeleteToast: false,
  uploadVideBtn: false,
  imageMode: 'aspectFit' as const,
  // This size is small enough for the two sides of a card to fit beside each other.
  width: 160,
  height: 120,
}

export type CardType = (typeof scannedPaperTypes)[keyof typeof scannedPaperTypes]

/**
 * Returns the function `readCardText`, which reads the text in a picture of a paper, such as an identity card. It
 * returns empty data if it finds no text, and `undefined` if a newer picture has been uploaded meanwhile.
 */
export function useCardReader(type: () => CardType | undefined) {
  const beginRequest = newestOnly()
  const isReading = ref(false)
  async function readCardText(url: string): Promise<CardAnalysis | undefined> {
    const isNewest = beginRequest()
    const requestedType = type()
    isReading.value = !!(url && requestedType)
    if (!url || !requestedType) return
    const data = await cardAnalysis({ type: requestedType, url }).then(
      (response) => response.data ?? {},
      () => ({}),
    )
    if (!isNewest()) return
    isReading.value = false
    return data
  }
  return { readCardText, isReading: computed(() => isReading.value) }
}

/**
 * Whether a text is a mobile number, or the saved number without any change. The server sends saved numbers with
 * asterisks in place of some digits, and accepts them in this form.
 */
export const isMobileOrSaved = (saved: string | undefined, text: string) =>
  /^1\d{10}$/.test(text) || (!!saved && text === saved)

/** Removes everything except digits and asterisks. Saved numbers contain asterisks in place of some digits. */
export const toDigitsAndAsterisks = (typed: string) => typed.replace(/[^\d*]/g, '')
export const formatMobileOrSaved = (typed: string) =>
  typed.includes('*') ? toDigitsAndAsterisks(typed) : formatMobile(typed)
