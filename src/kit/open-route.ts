import { showSystemModal } from './feedback'
import { Capacitor } from './shell'

interface RouteTarget {
  latitude: number
  longitude: number
  name: string
}

/** Phones hand the place to their map app; a browser asks first, since it may have none. */
export async function openRoute({ latitude, longitude, name }: RouteTarget): Promise<void> {
  const mayOpen =
    Capacitor.isNativePlatform() ||
    (await showSystemModal({ title: '打开地图', content: `驾车前往${name}`, confirmText: '打开' }))
  if (!mayOpen) return
  const place = `${latitude},${longitude}`
  location.href =
    Capacitor.getPlatform() === 'ios'
      ? `maps://?daddr=${place}&dirflg=d`
      : `geo:${place}?q=${place}(${encodeURIComponent(name)})`
}
