import { Capacitor } from '@capacitor/core'
import { PhoneError } from './failure'
import { toGcj02 } from './gcj02'

export interface Position {
  latitude: number
  longitude: number
  /** Possible distance from the real position, in metres. */
  accuracy: number
}

const locationRefused = 1
export const locationServiceOff = 22
const locationTimedOut = 3

const options = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 60_000 }

/** Translates error codes of the phone's plugin and of the browser into the codes that this file uses. */
const errCodes: Record<string, number> = {
  'OS-PLUG-GLOC-0003': locationRefused,
  'OS-PLUG-GLOC-0008': locationRefused,
  'OS-PLUG-GLOC-0007': locationServiceOff,
  'OS-PLUG-GLOC-0009': locationServiceOff,
  'OS-PLUG-GLOC-0017': locationServiceOff,
  'OS-PLUG-GLOC-0010': locationTimedOut,
  1: locationRefused,
  2: locationServiceOff,
  3: locationTimedOut,
}

async function getPhonePosition(): Promise<{ coords: Position }> {
  const { Geolocation } = await import('@capacitor/geolocation')
  return Geolocation.getCurrentPosition(options)
}

const getBrowserPosition = () =>
  new Promise<{ coords: Position }>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  )

/**
 * Fails after 15 seconds. The browser's own `timeout` begins only once the shopper has allowed or refused access to the
 * position, and many shoppers ignore that question.
 */
const rejectAfterTimeout = () =>
  new Promise<never>((_, reject) => setTimeout(reject, 15_000, { code: 3, message: 'no answer' }))

/** Returns the phone's position on Chinese maps. Asks for the permission if the shopper hasn't decided yet. */
export async function locate(): Promise<Position> {
  try {
    const { coords } = await Promise.race([
      Capacitor.isNativePlatform() ? getPhonePosition() : getBrowserPosition(),
      rejectAfterTimeout(),
    ])
    return { ...toGcj02(coords), accuracy: coords.accuracy }
  } catch (cause) {
    const { code, message } = cause as { code?: string | number; message?: string }
    throw new PhoneError(`getLocation:fail ${message ?? ''}`, errCodes[code ?? ''] ?? locationTimedOut, { cause })
  }
}
