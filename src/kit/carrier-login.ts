import { Capacitor, registerPlugin } from '@capacitor/core'

export interface CarrierAccess {
  accessCode: string
  operatorType: string
}

export interface CarrierLogin {
  getAccessCode(): Promise<CarrierAccess>
}

/** The native shell brings the carriers' kit along. */
const Carrier = registerPlugin<
  CarrierLogin & { initOneKeyLogin(app: { AppId: string; AppSecret: string }): Promise<void> }
>('CarrierLogin')

/** The login by the phone's own number; false where there is no SIM card to ask. */
export async function loadCarrierLogin(app: { AppId: string; AppSecret: string }): Promise<CarrierLogin | false> {
  if (!Capacitor.isPluginAvailable('CarrierLogin')) return false
  try {
    await Carrier.initOneKeyLogin(app)
    return { getAccessCode: () => Carrier.getAccessCode() }
  } catch {
    return false
  }
}
