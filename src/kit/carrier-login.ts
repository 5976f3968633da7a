import { Capacitor, registerPlugin } from '@capacitor/core'
import { PhoneError } from './failure'
import { systemInfo } from './system'

interface CarrierAccess {
  accessCode: string
  operatorType: string
}

export interface CarrierLogin {
  getAccessCode(): Promise<CarrierAccess>
}

/**
 * Plugin of the native app, which contains the SDK of the mobile carriers. The secret by which the carriers recognise
 * the app stays in the back end.
 */
const Carrier = registerPlugin<CarrierLogin & { initOneKeyLogin(app: { AppId: string }): Promise<void> }>(
  'CarrierLogin',
)

/** Simulated login for browsers. Each access code is new, but all of them stand for the same SIM card. */
const simulatedLogin: CarrierLogin = {
  getAccessCode: async () => ({ accessCode: `sample-sim-${systemInfo.deviceId}@${Date.now()}`, operatorType: 'CM' }),
}

/** Fails after 5 seconds, since some carriers never respond without mobile data. */
const rejectAfterTimeout = () =>
  new Promise<never>((_, reject) => setTimeout(reject, 5000, new PhoneError('getAccessCode:fail timeout')))

/**
 * Prepares a login by the phone's own number. Returns false if such a login isn't possible, such as without a SIM card.
 */
export async function loadCarrierLogin(appId: string): Promise<CarrierLogin | false> {
  if (!Capacitor.isNativePlatform()) return simulatedLogin
  if (!Capacitor.isPluginAvailable('CarrierLogin')) return false
  try {
    await Carrier.initOneKeyLogin({ AppId: appId })
    return { getAccessCode: () => Promise.race([Carrier.getAccessCode(), rejectAfterTimeout()]) }
  } catch {
    return false
  }
}
