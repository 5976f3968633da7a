import { incomeKinds } from '@/api/codes/earning'
import { defaultLiveReportReasons } from '@/api/codes/live'
import { defaultReturnReasons } from '@/api/codes/return'
import { posterPictureUrl } from '../../pictures/picture-urls'

/** Settings with a single value, by key. Many values are JSON text. */
export const settingTexts: Record<string, string> = {
  captchas: JSON.stringify({ continuitySendTime: 60 }),
  share_terminal_config: JSON.stringify({
    APP: ['WECHAT', 'MOMENTS', 'QQ', 'URL', 'POSTER'],
    APPLET: ['WECHAT', 'POSTER'],
    PC: ['URL'],
    H5: ['URL', 'POSTER'],
  }),
  h5Setting: JSON.stringify({
    logo: posterPictureUrl({
      title: 'Lumeno',
      text: '好物不贵，生活有光',
      emojis: ['🛍️', '🍊', '🎧'],
      look: 'red',
      scene: 'rays',
      height: 280,
    }),
    companyName: '©2026 上海流明商业有限公司 版权所有',
  }),
  LOCATION_PERMISSION: '1',
  DELAY_RECEIVE_DAYS: '5',
  min_cash_out: '10',
  // Number of minutes before a live show at which members are reminded. The app only shows the number, and the sandbox
  // sends no reminders.
  sendNoticeTimeConfig: '15',
  LOG_OFF_CONDITION: JSON.stringify([
    { text: '账户内没有未完成的订单和售后' },
    { text: '账户15天内没有交易' },
    { text: '已解除第三方账号绑定' },
    { text: '钱包余额和佣金已结清' },
    { text: '注销后优惠券、积分和会员等级将清空，且无法恢复' },
  ]),
}

const numberedChoices = (texts: string) =>
  Object.fromEntries(texts.split(' ').map((text, index) => [String(index + 1), text]))

export const incomeTypeTexts: Record<string, string> = {
  [incomeKinds.frozen]: '订单收入（冻结）',
  [incomeKinds.frozenReturned]: '售后扣回（冻结）',
  [incomeKinds.frozenCancelled]: '订单取消（冻结）',
  [incomeKinds.released]: '订单收入（到账）',
  [incomeKinds.returned]: '售后扣回',
  [incomeKinds.cancelled]: '订单取消',
  [incomeKinds.withdrawing]: '申请提现',
  [incomeKinds.withdrawn]: '提现成功',
  [incomeKinds.withdrawalRefused]: '提现退回',
  [incomeKinds.corrected]: '人工调整',
}

/**
 * Settings with a list of choices, by key. Each choice has a code and a text. The app shows the choices in this order,
 * except that whole-number codes are always sorted in ascending order.
 */
export const settingLists: Record<string, Record<string, string>> = {
  LOG_OFF_REASON: numberedChoices('有其他账号在用 商品不满意 通知太多 担心隐私安全 其他原因'),
  ORDER_CANCEL_REASON_NEW: numberedChoices('不想买了 收货地址填错 商品选错了 忘记使用优惠券 价格有点贵 其他原因'),
  PRODUCT_CONSULT_TYPE: numberedChoices('商品咨询 库存配送 支付问题 发票保修 促销活动'),
  RETURN_GOODS_STATUS: numberedChoices('未收到货 已收到货'),
  GODDS_RETURN_TYPE: { 0: '自行寄回', 1: '上门取件' },
  RETURN_REASON_1: defaultReturnReasons[1],
  RETURN_REASON_2: defaultReturnReasons[2],
  RETURN_REASON_3: defaultReturnReasons[3],
  RETURN_REASON_4: defaultReturnReasons[4],
  EXPRESS_CONFIG: numberedChoices('极速达快递 青鸟速运 邮政快递 同城快送'),
  BANK_NAME: numberedChoices('工商银行 农业银行 中国银行 建设银行 交通银行 招商银行 邮储银行'),
  LIVE_REPORT_TYPE: defaultLiveReportReasons,
  PROCESS_TYPE: incomeTypeTexts,
}
