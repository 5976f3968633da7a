import type { RechargeApplication } from '@/api/recharge'

export type ReceivingCard = Pick<
  RechargeApplication['processDetail'],
  'receivingBank' | 'receivingName' | 'receivingNumber'
>

/** Reads a bank account from a text of the form "bank*holder*number". */
export function parseReceivingCard(key: string): ReceivingCard {
  const [receivingBank = '', receivingName = '', receivingNumber = ''] = key.split('*')
  return { receivingBank, receivingName, receivingNumber }
}
