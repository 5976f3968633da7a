import { computed, ref } from 'vue'
import type { cardTypes } from '@/api/codes/earning'
import { cardAnalysis, type CardAnalysis } from '@/api/maker'
import type { UploadFields } from '@/api/upload'
import { formatMobile } from '@/components/form/format-number'
import { newestOnly } from '@/utils/newest-only'

/** What all pictures of papers have in common. */
export const privatePicture = {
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
  // Both sides of a card stand side by side.
  width: 160,
  height: 120,
}

export type CardType = (typeof cardTypes)[keyof typeof cardTypes]

/** What a picture says. A newer picture makes the answer to the older one worthless: nothing comes of it then. */
export function useCardReader(type: () => CardType | undefined) {
  const begin = newestOnly()
  const isReading = ref(false)
  async function read(url: string): Promise<CardAnalysis | undefined> {
    const isNewest = begin()
    const asked = type()
    isReading.value = !!(url && asked)
    if (!url || !asked) return
    const data = await cardAnalysis({ type: asked, url }).then(
      (reply) => reply.data ?? {},
      () => ({}),
    )
    if (!isNewest()) return
    isReading.value = false
    return data
  }
  return { read, isReading: computed(() => isReading.value) }
}

/** Numbers that were sent before come back masked, and may go out again as they are. */
export const isMobileOr = (kept: string | undefined, text: string) =>
  /^1\d{10}$/.test(text) || (!!kept && text === kept)

/** What a field for numbers takes: masked ones keep their stars. */
export const numberSigns = (typed: string) => typed.replace(/[^\d*]/g, '')
export const mobileSigns = (typed: string) => (typed.includes('*') ? numberSigns(typed) : formatMobile(typed))
