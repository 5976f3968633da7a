interface Acceleration {
  x: number
  y: number
  z: number
}

/** In m/s²: beyond what walking or laying the phone down gives. */
const shakeForce = 33

/** iPhones ask the shopper first, and only within a tap. */
const sensor = () => (globalThis.DeviceMotionEvent ?? {}) as { requestPermission?: () => Promise<unknown> }

/** Tells every reading of a shaken phone. Returns what stops the listening. */
export function onShake(handler: (reading: Acceleration) => void): () => void {
  function read({ accelerationIncludingGravity: force }: DeviceMotionEvent) {
    const { x, y, z } = { x: force?.x ?? 0, y: force?.y ?? 0, z: force?.z ?? 0 }
    if (Math.max(x, y, z) > shakeForce) handler({ x, y, z })
  }
  const ask = () =>
    void sensor()
      .requestPermission?.()
      .catch(() => {})
  ask()
  window.addEventListener('click', ask, { once: true })
  window.addEventListener('devicemotion', read)
  return () => {
    window.removeEventListener('click', ask)
    window.removeEventListener('devicemotion', read)
  }
}
