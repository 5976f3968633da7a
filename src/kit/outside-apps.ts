import { registerPlugin } from '@capacitor/core'
import type { Provider, ProviderLogin, ProviderUser } from './provider-login'
import type { ShareCard } from './share'

export interface MiniProgram {
  /** The id under which WeChat knows it. */
  id: string
  path: string
}

/**
 * What the native shell offers of the chat apps' own kits. They need the retailer's app ids, so the shell brings them
 * along; without it, sharing goes through the phone's share sheet.
 */
interface OutsideAppsPlugin {
  /** The apps that are installed, and what the phone's own system offers. */
  getProviders(): Promise<{ providers: Provider[] }>
  login(options: { provider: string }): Promise<ProviderLogin>
  getUser(options: { provider: string }): Promise<ProviderUser>
  share(card: ShareCard): Promise<void>
  /** Rejects when WeChat isn't installed. */
  openMiniProgram(program: MiniProgram): Promise<void>
  addListener(
    event: 'miniProgramClosed',
    handler: (from: { appId: string; extraData?: { code?: string } }) => void,
  ): Promise<unknown>
}

export const OutsideApps = registerPlugin<OutsideAppsPlugin>('OutsideApps')
