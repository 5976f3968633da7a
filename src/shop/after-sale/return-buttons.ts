import type { ReturnRecord } from '@/api/after-sale'
import { returnStatus, returnTypes } from '@/api/codes/return'
import { returnMethodOf } from './return-methods'

export const returnButtonTexts = {
  revoke: '撤销申请',
  info: '查看详情',
  update: '修改申请',
  again: '再次申请',
  del: '删除记录',
  write: '填写信息',
}
export type ReturnButton = keyof typeof returnButtonTexts

const { applied, accepted, refused, sending, exchanged, turnedBack, refunded, revoked } = returnStatus
const buttonsByStatus: Record<number, ReturnButton[]> = {
  [applied]: ['revoke', 'info', 'update'],
  [accepted]: ['info'],
  [refused]: ['del', 'info', 'again'],
  [sending]: ['info'],
  [exchanged]: ['del', 'info'],
  [turnedBack]: ['del', 'info', 'again'],
  [refunded]: ['del', 'info'],
  [revoked]: ['del', 'info', 'again'],
}

const buttonsWithForm: ReturnButton[] = ['update', 'again', 'write']

/**
 * Returns the buttons of a return, in the order in which they are shown. `isDetail` means that they are on the return's
 * own page, which needs no button for the details.
 */
export function returnButtonsOf(
  { returnStatus: status, type, sendBackStatus, isPickUp }: ReturnRecord,
  isDetail = false,
): ReturnButton[] {
  const buttons = [...(buttonsByStatus[status] ?? (status ? ['info'] : []))] as ReturnButton[]
  if (isPickUp == null || Number(isPickUp) === 1) {
    if (status === accepted && type === returnTypes.exchange) buttons.push('write')
    if (status === sending && type >= returnTypes.giveBack && !sendBackStatus) buttons.unshift('write')
  }
  // Records that the store has created itself, such as a price adjustment, have no form.
  const hasForm = !!returnMethodOf(type)
  return buttons.filter((button) => (button === 'info' ? !isDetail : hasForm || !buttonsWithForm.includes(button)))
}
