/*
 * Builds a link to a place, `maps:` on iOS and `geo:` elsewhere, and passes it on with the texts
 * to show.
 */
import { openInSystemApp } from './apps'
import { Capacitor } from './shell'

interface RouteTarget {
  latitude: number
  longitude: number
  name?: string
}

export function openRouteInMaps({ latitude, longitude, name = '' }: RouteTarget): Promise<void> {
  const coordinates = `${latitude},${longitude}`
  const isApple = Capacitor.getPlatform() === 'ios'
  // Encoding keeps `&` or `#` in a name from cutting it off.
  const url = isApple
    ? `maps://?daddr=${coordinates}&dirflg=d`
    : `geo:${coordinates}?q=${coordinates}(${encodeURIComponent(name)})`
  return openInSystemApp(url, '未安装地图应用', { title: '打开地图', content: `驾车前往${name}`, confirmText: '打开' })
}
