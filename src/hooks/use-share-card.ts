import { onShareAppMessage, onShow, type ShareCard } from '@/kit/pages'
import { globalData } from '@/utils/global-data'

/**
 * Returns the card that a chat shows when the page is shared there. The page fills in its own title, path and picture.
 */
export function useShareCard(): Required<ShareCard> {
  const card = { title: '', path: '', imageUrl: '' }
  globalData.mpShare = card
  // A page that was opened from here has replaced the card.
  onShow(() => (globalData.mpShare = card))
  onShareAppMessage(() => card)
  return card
}
