import type { RechargeApplication } from '@/api/recharge'

export type ReceivingCard = Pick<
  RechargeApplication['processDetail'],
  'receivingBank' | 'receivingName' | 'receivingNumber'
>

/** Of "bank*holder*number". */
export function readCard(key: string): ReceivingCard {
  const [receivingBank = '', receivingName = '', receivingNumber = ''] = key.split('*')
  return { receivingBank, receivingName, receivingNumber }
}
