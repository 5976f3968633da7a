import add from '~icons/mingcute/add-line?raw'
import cart from '~icons/mingcute/shopping-cart-1-line?raw'
import check from '~icons/mingcute/check-line?raw'
import close from '~icons/mingcute/close-line?raw'
import down from '~icons/mingcute/down-line?raw'
import left from '~icons/mingcute/left-line?raw'
import location from '~icons/mingcute/location-line?raw'
import message from '~icons/mingcute/message-4-line?raw'
import right from '~icons/mingcute/right-line?raw'
import scan from '~icons/mingcute/scan-line?raw'
import search from '~icons/mingcute/search-line?raw'
import { drawOnDisc } from './shapes'

/**
 * Icons of the home page and of every page's frame. They are part of the first script. The other icons of `mIcon` are
 * loaded later, in one file.
 */
export const firstScriptGlyphs: Record<string, string> = {
  'arrow-down': down,
  'arrow-right': right,
  back: left,
  cart,
  check,
  close,
  location,
  'mask-cart': drawOnDisc(cart),
  message,
  plus: add,
  scan,
  search,
}
