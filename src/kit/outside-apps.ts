import { registerPlugin } from '@capacitor/core'
import type { Provider, ProviderLogin, ProviderUser } from './provider-login'
import type { ShareCard } from './share'

export interface MiniProgram {
  /** Id of the mini-program in WeChat. */
  id: string
  path: string
}

/**
 * Plugin of the native app for chat apps such as WeChat. It contains their SDKs, which need the retailer's own app ids.
 * Without this plugin, links are shared by the phone's share sheet.
 */
interface OutsideAppsPlugin {
  /**
   * Returns the kinds of accounts with which shoppers can log in: those of installed apps, and that of the phone's own
   * system, such as Apple.
   */
  getProviders(): Promise<{ providers: Provider[] }>
  login(options: { provider: string }): Promise<ProviderLogin>
  getUser(options: { provider: string }): Promise<ProviderUser>
  share(card: ShareCard): Promise<void>
  /** Opens a mini-program in WeChat. Rejects if WeChat isn't installed. */
  openMiniProgram(program: MiniProgram): Promise<void>
  addListener(
    event: 'miniProgramClosed',
    handler: (from: { appId: string; extraData?: { code?: string } }) => void,
  ): Promise<unknown>
}

export const OutsideApps = registerPlugin<OutsideAppsPlugin>('OutsideApps')
