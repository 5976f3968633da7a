/**
 * Names that screen readers read for icons that are buttons, like `firstScriptIconLabels`, but for the icons that are
 * loaded later.
 */
export const lateLabels: Record<string, string> = {
  'add-cart': '加入购物车',
  'arrow-left': '返回',
  ask: '说明',
  'check-checked': '已选',
  'check-normal': '选择',
  'circle-close': '关闭',
  'circle-minus': '减少',
  'circle-plus': '增加',
  collect: '收藏',
  collected: '取消收藏',
  del: '删除',
  edit: '编辑',
  eye: '隐藏',
  'eye-hidden': '显示',
  'mask-close': '清除',
  minus: '减少',
  more: '更多',
  nav: '导航',
  photograph: '拍照',
  refresh: '刷新',
  service: '客服',
  setup: '设置',
  share: '分享',
  tellphone: '拨打电话',
  top: '回到顶部',
}
