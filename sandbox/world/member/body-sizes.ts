/*
 * Holds the body sizes saved for each member, seeded with two people for the demo member.
 */
import type { MemberSize } from '@/api/size'
import { table } from '../tools/table'

/** Body measurements of a person for whom the member buys clothes. */
export interface BodySize extends Omit<MemberSize, 'sexStr' | 'defaultFlag' | 'isDefault'> {
  id: number
  memberId: number
  isDefault: boolean
}

/**
 * Spread first into a record, so that fields given after it win: 老爸 keeps 0 for everything but
 * height and weight.
 */
const noMeasurements = {
  shoeSize: 0,
  shoulderWidth: 0,
  bust: 0,
  waist: 0,
  hipline: 0,
  thigh: 0,
  legLength: 0,
  footLength: 0,
  footWidth: 0,
}

/**
 * `Object.keys` is typed as `string[]`, hence the cast. Measurements added to `noMeasurements`
 * join this list by themselves.
 */
export const bodySizeFields = ['height', 'weight', ...Object.keys(noMeasurements)] as (
  | 'height'
  | 'weight'
  | keyof typeof noMeasurements
)[]

export const bodySizes = table<BodySize>('sizes', () => [
  {
    ...noMeasurements,
    id: 1,
    memberId: 10001,
    appellation: '我自己',
    sex: 1,
    isDefault: true,
    height: 165,
    weight: 52,
    shoeSize: 37,
    bust: 84,
    waist: 66,
  },
  { ...noMeasurements, id: 2, memberId: 10001, appellation: '老爸', sex: 0, isDefault: false, height: 174, weight: 71 },
])
