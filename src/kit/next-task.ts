/** Between two pieces of long work: the phone draws and answers taps before the next one begins. */
export const nextTask = () => new Promise<void>((resolve) => setTimeout(resolve))

/** When all that has changed is drawn. */
export const nextFrame = () => new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
