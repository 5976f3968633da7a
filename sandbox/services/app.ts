/*
 * Answers the request for the app's settings mostly with constants, taking the domain mode and
 * channel codes from shared tables, and accepts behaviour tracking posts without keeping anything
 * from them.
 */
import { salesChannels } from '@/api/codes/store'
import type { AppInfo } from '@/api/types'
import { defineServices } from '../service'
import { shopModes } from '../world'

export default defineServices({
  'GET /membra-web/frontapi/common/appinfo/get': (): AppInfo => ({
    domainMode: shopModes[0].domainMode,
    sobotSwitch: true,
    platform: 'BCO',
    channelCodes: [salesChannels.shipping, salesChannels.nearby],
    orderCreateSync: false,
    defaultLocation: { cityCode: 310100 },
    h5Config: { gameDomain: 'games.lumeno.example' },
    liveConfig: { sdkAppId: 0 },
  }),

  'POST /api/data-bus/userBehavior/track.do': () => undefined,
})
