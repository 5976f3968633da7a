/*
 * Lists return cases, last one first, with a button for each decision that
 * `possibleReturnDecisions` offers for the case.
 */
import { memberName, orderByCode, returnCases, possibleReturnDecisions, returnTypeText, total, toYuan } from '../world'
import type { Section } from './section'

export const returnsSection: Section = {
  title: '售后',
  rows: () =>
    returnCases.toReversed().flatMap((one) => {
      // These steps decide whether a case has a row at all, and supply both the titles and the
      // effects of its buttons.
      const steps = possibleReturnDecisions(one)
      if (!steps.length) return []
      const { lines } = orderByCode(one.orderCode)!
      // The lines' amounts are added up before the conversion to yuan.
      const requestedAmount = toYuan(total(one.lines.map(({ asked }) => asked)))
      return {
        id: one.id,
        cells: {
          服务单号: one.code,
          会员: memberName(one.memberId),
          商品: one.lines
            .map(({ lineId, num }) => lines.find(({ id }) => id === lineId)!.name + (num ? ` ×${num}` : ''))
            .join('、'),
          申请: `${returnTypeText[one.type]} ¥${requestedAmount.toFixed(2)}`,
          原因: one.remark,
        },
        actions: Object.fromEntries(steps.map(({ title, change }) => [title, () => change(one)])),
      }
    }),
}
