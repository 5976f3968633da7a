/** Names that screen readers read for icons that are buttons. An `aria-label` of the caller overrides them. */
export const firstScriptIconLabels: Record<string, string> = {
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
