/** Place that a list can show: a saved address, the phone's position or a place on the map. */
export interface PlaceRecord {
  title?: string
  detailAddress?: string
  address?: string
  provinceName?: string
  cityName?: string
  regionName?: string
  addressLabel?: string
  isDefault?: number | boolean
  userName?: string
  mobile?: string
}
