import { Capacitor } from '@capacitor/core'

const duration = 400

/** Resolves once the phone has begun to vibrate. */
export async function vibrate(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return void navigator.vibrate?.(duration)
  const { Haptics } = await import('@capacitor/haptics')
  await Haptics.vibrate({ duration })
}
