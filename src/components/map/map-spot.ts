/*
 * Shapes for a point on a map and a marker there.
 */
import type { Id } from '@/api/types'

export interface MapSpot {
  latitude: number
  longitude: number
}

export interface MapMarker extends MapSpot {
  id: Id
  name?: string
}
