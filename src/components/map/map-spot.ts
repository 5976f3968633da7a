export interface MapSpot {
  latitude: number
  longitude: number
}
