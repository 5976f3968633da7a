/*
 * Works out from a return's status, type and pick-up fields which buttons its record gets and in
 * which order, and holds their texts.
 */
import type { ReturnRecord } from '@/api/after-sale'

export const buttonTexts = {
  revoke: '撤销申请',
  info: '查看详情',
  update: '修改申请',
  again: '再次申请',
  del: '删除记录',
  write: '填写信息',
}
export type RecordButton = keyof typeof buttonTexts

const byStatus: Record<number, RecordButton[]> = {
  4000: ['revoke', 'info', 'update'],
  4010: ['info'],
  4020: ['del', 'info', 'again'],
  4030: ['info'],
  4040: ['del', 'info'],
  4041: ['del', 'info', 'again'],
  4099: ['del', 'info'],
  9000: ['del', 'info', 'again'],
}

/** What the shopper can do with a record now, the main thing last. `isDetail`: its details are seen already. */
export function recordButtons(
  { returnStatus, type, sendBackStatus, isPickUp }: ReturnRecord,
  isDetail = false,
): RecordButton[] {
  // Copies the array, since `push` and `unshift` below would otherwise change the shared table for
  // later calls. An unknown status gets only 'info', a missing one nothing.
  const buttons = [...(byStatus[returnStatus] ?? (returnStatus ? ['info'] : []))] as RecordButton[]
  if (isPickUp == null || Number(isPickUp) === 1) {
    if (returnStatus === 4010 && type === 4) buttons.push('write')
    if (returnStatus === 4030 && type > 2 && sendBackStatus === 0) buttons.unshift('write')
  }
  return buttons.filter((button) => !(isDetail && button === 'info'))
}
