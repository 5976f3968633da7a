/*
 * Holds the delivery addresses of members in a table that starts with one default address.
 */
import { table } from './table'

export interface Address {
  id: number
  memberId: number
  userName: string
  /** 0 not told, 1 先生, 2 女士. */
  sex: number
  mobile: string
  /**
   * The three codes nest and must change together: district 310115 lies in city 310100, which lies
   * in province 310000.
   */
  provinceCode: number
  cityCode: number
  regionCode: number
  detailAddress: string
  label: string
  isDefault: boolean
  latitude: number
  longitude: number
}

export const addresses = table<Address>(
  'addresses',
  () => [
    {
      id: 1,
      memberId: 10001,
      userName: '小满',
      sex: 2,
      mobile: '13800000000',
      provinceCode: 310000,
      cityCode: 310100,
      regionCode: 310115,
      detailAddress: '世纪大道100号12楼',
      label: '公司',
      isDefault: true,
      latitude: 31.2356,
      longitude: 121.5065,
    },
  ],
  { isKept: true },
)
