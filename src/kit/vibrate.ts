import { Capacitor } from '@capacitor/core'

const duration = 400

/** As light as the click of a wheel, for each step that a finger drags over. */
export async function tick(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light })
}

/** Resolves once the phone has begun to vibrate. */
export async function vibrate(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return void navigator.vibrate?.(duration)
  const { Haptics } = await import('@capacitor/haptics')
  await Haptics.vibrate({ duration })
}
