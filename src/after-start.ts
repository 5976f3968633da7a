import { heedLostFiles } from '@/kit/lost-files'
import { router } from '@/kit/pages'
import { serveDesk } from '@/kit/pages/desk'
import { keepReadingPlace } from '@/kit/pages/reading-place'
import { ownPage } from '@/router/open-address'
import { takeOverNotes } from '@/utils/former-notes'

/** A link of a text opens a window of its own: one to the shop itself would open a second shop there. */
function keepInShop(event: MouseEvent) {
  const link = (event.target as Element).closest('a')
  const page = link && ownPage(link.href)
  if (!page) return
  event.preventDefault()
  void router.push(page)
}

/** By two fingers. */
const noteEnlarged = () =>
  document.documentElement.classList.toggle('is-enlarged', (window.visualViewport?.scale ?? 1) > 1.01)

/** What no first page needs. It is fetched ahead: after a failure nothing may come through any more. */
export function attend(): void {
  heedLostFiles()
  keepReadingPlace()
  serveDesk()
  takeOverNotes()
  document.addEventListener('click', keepInShop)
  noteEnlarged()
  window.visualViewport?.addEventListener('resize', noteEnlarged)
}
