/** What a screen reader says for a glyph that acts, unless the caller gives an `aria-label`. */
export const firstLabels: Record<string, string> = {
  'arrow-right': '查看',
  back: '返回',
  cart: '购物车',
  check: '已选',
  close: '关闭',
  location: '定位',
  'mask-cart': '加入购物车',
  message: '消息',
  plus: '增加',
  scan: '扫一扫',
  search: '搜索',
}
