import type { Plugin } from 'postcss'

const lengths = /(-?\d*\.?\d+)rpx\b/g

/** Lets styles use `24rpx`: 750 of them make the width of the page column. `addUnit` writes the same text for bound sizes. */
export function rpx(): Plugin {
  return {
    postcssPlugin: 'rpx',
    Declaration(declaration) {
      if (declaration.value.includes('rpx'))
        declaration.value = declaration.value.replace(lengths, 'calc($1 * var(--rpx))')
    },
  }
}
