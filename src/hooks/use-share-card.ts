import { onShareAppMessage, onShow, type ShareCard } from '@/kit/pages'
import { globalData } from '@/utils/global-data'

/** What the page is shared as in a chat: write into the card what the page knows of itself. */
export function useShareCard(): Required<ShareCard> {
  const card = { title: '', path: '', imageUrl: '' }
  globalData.mpShare = card
  // The page above has put its own card there.
  onShow(() => (globalData.mpShare = card))
  onShareAppMessage(() => card)
  return card
}
