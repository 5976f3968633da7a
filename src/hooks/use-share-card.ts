import { onShareAppMessage, onShow, type ShareCard } from '@/kit/pages'
import { globalData } from '@/utils/global-data'

/**
 * Returns a card with the title, path and picture for sharing the page in a chat. The page fills in these fields. So
 * far, nothing in the app shows this card: `mShare` gets its data in another way.
 */
export function useShareCard(): Required<ShareCard> {
  const card = { title: '', path: '', imageUrl: '' }
  globalData.mpShare = card
  // Puts this page's card back, since a page that was opened from here may have replaced it.
  onShow(() => (globalData.mpShare = card))
  onShareAppMessage(() => card)
  return card
}
