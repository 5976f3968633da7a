// Converts satellite positions for Chinese maps, which show every place in China some hundred metres away from its real
// position. Without the conversion, the map would show the shopper in the wrong street.

interface Point {
  latitude: number
  longitude: number
}

const { PI, sin, cos, sqrt, abs } = Math
/** Half of the earth's diameter at the equator, in metres, as defined for Chinese maps. */
const axis = 6378245
/** Square of the earth's eccentricity, which says how much it is flattened at the poles. */
const eccentricity = 0.006693421622965943

const isInChina = ({ latitude, longitude }: Point) =>
  longitude > 72.004 && longitude < 137.8347 && latitude > 0.8293 && latitude < 55.8271

const ripple = (x: number) => (20 * sin(6 * x * PI) + 20 * sin(2 * x * PI)) * (2 / 3)

/**
 * Returns by how many metres Chinese maps move a place to the north and to the east. `x` is the place's distance from
 * 105° east, and `y` that from 35° north, both in degrees.
 */
function mapShiftOf(x: number, y: number): { north: number; east: number } {
  return {
    north:
      -100 +
      2 * x +
      3 * y +
      0.2 * y * y +
      0.1 * x * y +
      0.2 * sqrt(abs(x)) +
      ripple(x) +
      (20 * sin(y * PI) + 40 * sin((y / 3) * PI)) * (2 / 3) +
      (160 * sin((y / 12) * PI) + 320 * sin((y * PI) / 30)) * (2 / 3),
    east:
      300 +
      x +
      2 * y +
      0.1 * x * x +
      0.1 * x * y +
      0.1 * sqrt(abs(x)) +
      ripple(x) +
      (20 * sin(x * PI) + 40 * sin((x / 3) * PI)) * (2 / 3) +
      (150 * sin((x / 12) * PI) + 300 * sin((x / 30) * PI)) * (2 / 3),
  }
}

/**
 * Converts a satellite position (WGS-84) into a position on Chinese maps (GCJ-02). Outside of China, both are the same.
 */
export function toGcj02(point: Point): Point {
  const { latitude, longitude } = point
  // Copies both fields by name, since `{ ...point }` is empty for a position from a browser.
  if (!isInChina(point)) return { latitude, longitude }
  const { north, east } = mapShiftOf(longitude - 105, latitude - 35)
  const radians = (latitude / 180) * PI
  const bend = 1 - eccentricity * sin(radians) ** 2
  const metresPerDegree = PI / 180
  return {
    latitude: latitude + north / (((axis * (1 - eccentricity)) / (bend * sqrt(bend))) * metresPerDegree),
    longitude: longitude + east / ((axis / sqrt(bend)) * cos(radians) * metresPerDegree),
  }
}
