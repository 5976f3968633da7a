import { heedLostFiles } from '@/kit/lost-files'
import { keepReadingPlace } from '@/kit/pages/reading-place'
import { takeOverNotes } from '@/utils/former-notes'

/** What no first page needs. It is fetched ahead: after a failure nothing may come through any more. */
export function attend(): void {
  heedLostFiles()
  keepReadingPlace()
  takeOverNotes()
}
