interface Acceleration {
  x: number
  y: number
  z: number
}

/**
 * Acceleration in m/s², including gravity, above which the phone counts as shaken. Walking, or laying the phone down,
 * stays below it.
 */
const shakeForce = 33

/**
 * Returns the browser's class for the motion sensor. On iPhones, the app must ask for a permission first, and can ask
 * only during a tap.
 */
const motionSensor = () => (globalThis.DeviceMotionEvent ?? {}) as { requestPermission?: () => Promise<unknown> }

/**
 * Calls `handler` with each reading of the motion sensor above `shakeForce`. A single shake gives several readings.
 * Returns a function that ends these calls.
 */
export function onShake(handler: (reading: Acceleration) => void): () => void {
  function handleMotion({ accelerationIncludingGravity: force }: DeviceMotionEvent) {
    const { x, y, z } = { x: force?.x ?? 0, y: force?.y ?? 0, z: force?.z ?? 0 }
    if (Math.max(x, y, z) > shakeForce) handler({ x, y, z })
  }
  const requestMotionPermission = () =>
    void motionSensor()
      .requestPermission?.()
      .catch(() => {})
  requestMotionPermission()
  window.addEventListener('click', requestMotionPermission, { once: true })
  window.addEventListener('devicemotion', handleMotion)
  return () => {
    window.removeEventListener('click', requestMotionPermission)
    window.removeEventListener('devicemotion', handleMotion)
  }
}
