import { systemInfo } from '@/kit/system'
import { minCache } from './min-cache'

/** Describes the phone and its place as text. Each login sends this to the back end. */
export function deviceInfoText(): string {
  const { provinceName = '', cityName = '', regionName = '' } = minCache.get('position') ?? {}
  return JSON.stringify({
    OS: systemInfo.system,
    brand: systemInfo.brand,
    model: systemInfo.model,
    netType: minCache.get('networkType'),
    loginAddress: provinceName + cityName + regionName,
  })
}
