/**
 * Part of index.html that is shown until the app can draw, such as the outline of the home page or the launch picture.
 */
let frame = document.querySelector<HTMLElement>('.first')

/**
 * Moves the first screen into the app, where it covers the pages, but not toasts and loading indicators. It stays there
 * until `endFirstScreen` is called.
 */
export function moveFirstScreenIntoApp(): void {
  if (frame) document.querySelector('.app')?.append(frame)
}

/** Whether the first screen already shows the launch picture, or the home page's banner ("picture"). */
export const firstScreenShows = (part: 'launch' | 'picture'): boolean => !!frame?.querySelector(`.first__${part} img`)

/** Hides the first screen, so that the shopper can reach the buttons of the launch page beneath it. */
export function hideFirstScreen(): void {
  if (frame) frame.style.visibility = 'hidden'
}

/** Replaces the launch picture with the outline of the home page, which is shown until `endFirstScreen` is called. */
export function showHomeFrame(): void {
  document.documentElement.dataset.first = 'home'
  if (frame) frame.style.visibility = ''
}

export async function endFirstScreen(): Promise<void> {
  const ended = frame
  frame = null
  await ended?.animate({ opacity: 0 }, 150).finished
  ended?.remove()
}
