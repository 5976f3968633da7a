/*
 * Checks which style the phone is asked for when the page is dark, depending on the browser that
 * the user agent names.
 */
import { expect, test, vi } from 'vitest'
import { Capacitor } from './shell'
import { setLightStatusBarIcons } from './system-bars'

// 139 is below 140, so the phone's own style stays. The iPhone names no Chrome version, which
// gives NaN, and NaN < 140 is false.
test.each([
  ['Linux; Android 14) AppleWebKit/537.36 Chrome/139.0.0.0 Mobile', 'DEFAULT'],
  ['Linux; Android 14) AppleWebKit/537.36 Chrome/140.0.0.0 Mobile', 'DARK'],
  ['iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 Mobile', 'DARK'],
])('over a dark page, the status bar of %s gets the style %s', async (agent, style) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`Mozilla/5.0 (${agent}`)
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  const nativeCall = vi.spyOn(Capacitor, 'nativePromise').mockResolvedValue(undefined)
  await setLightStatusBarIcons(true)
  expect(nativeCall).toHaveBeenCalledWith('SystemBars', 'setStyle', { style })
})
