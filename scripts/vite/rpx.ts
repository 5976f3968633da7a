import type { Plugin } from 'postcss'

const lengths = /(-?\d*\.?\d+)rpx\b/g

/**
 * Translates the unit `rpx` in styles, such as `24rpx`. The page is 750rpx wide. `addUnit` does the same for bound
 * styles.
 */
export function rpx(): Plugin {
  return {
    postcssPlugin: 'rpx',
    Declaration(declaration) {
      if (declaration.value.includes('rpx'))
        declaration.value = declaration.value.replace(lengths, 'calc($1 * var(--rpx))')
    },
  }
}
