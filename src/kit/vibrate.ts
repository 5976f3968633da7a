import { Capacitor } from '@capacitor/core'

const duration = 400

/** Vibrates as lightly as the click of a wheel. Has no effect in browsers. */
export async function vibrateLightly(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light })
}

/** Vibrates, and resolves as soon as the phone has begun. */
export async function vibrate(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return void navigator.vibrate?.(duration)
  const { Haptics } = await import('@capacitor/haptics')
  await Haptics.vibrate({ duration })
}
