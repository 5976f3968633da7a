import { themeColor } from '@/utils/theme'
import './price-color.css'

/** The colour that a price is given; the shop's reds follow night mode. */
export function priceColor(color: string): string {
  const shown = themeColor(color)
  return /^#(f00|ff0000|f02020)$/i.test(shown) ? `var(--price-red, ${shown})` : shown
}
