import type { MemberSize } from '@/api/size'

export type MeasureKey = Exclude<
  keyof MemberSize,
  'id' | 'appellation' | 'sex' | 'sexStr' | 'isDefault' | 'defaultFlag'
>

export interface SizeTableValue {
  key: MeasureKey
  keyString: string
  unit: string
  /** First number on the ruler with which the member enters a measurement. */
  scrollStart: number
  /** Last number on the ruler. */
  scrollEnd: number
  /** Step between two numbered marks on the ruler: 5 for 100, 105, 110 and so on. */
  maginL: number
  /** Name of the picture that shows how to measure. */
  src?: PictureName
  /** Text that explains how to measure. */
  tip?: string
}

export type PictureName = Exclude<MeasureKey, 'height' | 'weight' | 'shoeSize'> | 'body' | 'head'

const createTapeMeasurement = (
  key: MeasureKey & PictureName,
  keyString: string,
  instructions: string,
): SizeTableValue => ({
  key,
  keyString,
  unit: 'cm',
  scrollStart: 0,
  scrollEnd: 200,
  maginL: 5,
  src: key,
  tip: `温馨提示：${instructions}`,
})

/**
 * Measurements of a size profile, in groups. The form shows the first group, the basic measurements, apart from the
 * others.
 */
export const SizeTable: { name: string; values: SizeTableValue[] }[] = [
  {
    name: '基础',
    values: [
      { key: 'height', keyString: '身高', unit: 'cm', scrollStart: 100, scrollEnd: 200, maginL: 5 },
      { key: 'weight', keyString: '体重', unit: 'kg', scrollStart: 40, scrollEnd: 200, maginL: 5 },
      { key: 'shoeSize', keyString: '尺码', unit: '码', scrollStart: 30, scrollEnd: 50, maginL: 5 },
    ],
  },
  {
    name: '上衣',
    values: [
      createTapeMeasurement('shoulderWidth', '肩宽', '使用软尺测量左右肩峰点的水平长'),
      createTapeMeasurement('bust', '胸围', '使用软尺测量胸部最宽处的水平围长'),
    ],
  },
  {
    name: '下装',
    values: [
      createTapeMeasurement('waist', '腰围', '使用软尺测量腰部最细处的水平围长'),
      createTapeMeasurement('hipline', '臀围', '使用软尺测量臀部最突出部位的水平围长'),
      createTapeMeasurement('thigh', '大腿围', '使用软尺测量大腿最粗的水平围长'),
      createTapeMeasurement('legLength', '腿长', '使用软尺测量腰侧上端至脚部的垂直长度长'),
    ],
  },
  {
    name: '脚',
    values: [
      createTapeMeasurement('footLength', '脚长', '脚平踩在白纸上用笔点出脚尖与脚跟处并测量间距'),
      createTapeMeasurement('footWidth', '脚宽', '脚平踩在白纸上用笔点出左右最宽点并测量间距'),
    ],
  },
]
