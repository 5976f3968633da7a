/*
 * Ties the type codes of after-sale applications to the title, picture and page of the method that
 * handles them, and looks up the method for a given code.
 */
import { returnTypes } from '@/api/codes/return'
import returnMoney from '@/assets/drawings/return-money.svg?no-inline'
import returnGoods from '@/assets/drawings/return-goods.svg?no-inline'
import exchangeGoods from '@/assets/drawings/exchange-goods.svg?no-inline'

export const returnMethods = [
  {
    title: '仅退款',
    subTitle: '没收到货，或与卖家协商同意不用退货只退款',
    icon: returnMoney,
    types: [returnTypes.refundUnsent, returnTypes.refundSent],
    page: 'MyOrderRefundOnly',
  },
  {
    title: '退货退款',
    subTitle: '已收到货，需要退还',
    icon: returnGoods,
    types: [returnTypes.giveBack],
    page: 'MyOrderReturnRefund',
  },
  {
    title: '换货',
    subTitle: '已收到货，与卖家协商需要退还并更换收到的货物',
    icon: exchangeGoods,
    types: [returnTypes.exchange],
    page: 'MyOrderExchange',
  },
] as const

/**
 * Gives `undefined` for a type that no method lists, by which `returnButtonsOf` leaves out the
 * buttons that need a form.
 */
export const returnMethodOf = (type: number) => returnMethods.find(({ types }) => types.some((one) => one === type))
