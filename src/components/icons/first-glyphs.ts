import { markRaw, type Component } from 'vue'
import add from '~icons/mingcute/add-line'
import cart from '~icons/mingcute/shopping-cart-1-line'
import check from '~icons/mingcute/check-line'
import close from '~icons/mingcute/close-line'
import down from '~icons/mingcute/down-line'
import left from '~icons/mingcute/left-line'
import location from '~icons/mingcute/location-line'
import message from '~icons/mingcute/message-4-line'
import right from '~icons/mingcute/right-line'
import scan from '~icons/mingcute/scan-line'
import search from '~icons/mingcute/search-line'
import { onDisc } from './shapes'

/** What the home page and every page's frame show. All other glyphs come in one file of their own. */
export const firstGlyphs: Record<string, Component> = markRaw({
  'arrow-down': down,
  'arrow-right': right,
  back: left,
  cart,
  check,
  close,
  location,
  'mask-cart': onDisc(cart),
  message,
  plus: add,
  scan,
  search,
})
