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

/** The native shell brings the carriers' kit along. What proves the app to them stays with the back end. */
const Carrier = registerPlugin<CarrierLogin & { initOneKeyLogin(app: { AppId: string }): Promise<void> }>(
  'CarrierLogin',
)

/** Stands for the same SIM card each time, by another code. */
const sample: CarrierLogin = {
  getAccessCode: async () => ({ accessCode: `sample-sim-${systemInfo.deviceId}@${Date.now()}`, operatorType: 'CM' }),
}

/** Without mobile data some carriers never answer. */
const silence = () =>
  new Promise<never>((_, reject) => setTimeout(reject, 5000, new PhoneError('getAccessCode:fail timeout')))

/** The login by the phone's own number; false where there is no SIM card to ask. */
export async function loadCarrierLogin(appId: string): Promise<CarrierLogin | false> {
  if (!Capacitor.isNativePlatform()) return sample
  if (!Capacitor.isPluginAvailable('CarrierLogin')) return false
  try {
    await Carrier.initOneKeyLogin({ AppId: appId })
    return { getAccessCode: () => Promise.race([Carrier.getAccessCode(), silence()]) }
  } catch {
    return false
  }
}
