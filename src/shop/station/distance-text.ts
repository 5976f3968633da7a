/** Returns a distance as text: in metres if it is shorter than `limit`, otherwise in kilometres. */
export const distanceText = (metres: number, { limit = 1000, digits = 2 } = {}) =>
  metres < limit ? `${metres.toFixed(digits)}m` : `${(metres / 1000).toFixed(1)}km`
