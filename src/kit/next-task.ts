/** Interrupts long work for a moment, so that the phone can draw and react to taps. */
export const nextTask = () => new Promise<void>((resolve) => setTimeout(resolve))

/** Waits until all changes so far are drawn. */
export const nextFrame = () => new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
