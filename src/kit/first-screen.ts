/**
 * Part of index.html that is shown until the app can draw, such as the skeleton of the home page or the launch picture.
 */
let firstScreen = document.querySelector<HTMLElement>('.first')

/**
 * Moves the first screen, which is a part of index.html, into the app. There it covers the pages, but not toasts and
 * loading indicators, until `removeFirstScreen` is called.
 */
export function moveFirstScreenIntoApp(): void {
  if (firstScreen) document.querySelector('.app')?.append(firstScreen)
}

/** Whether the first screen already shows the launch picture ("launch") or the home page's banner ("picture"). */
export const firstScreenShows = (part: 'launch' | 'picture'): boolean =>
  !!firstScreen?.querySelector(`.first__${part} img`)

/** Hides the first screen, so that the shopper can reach the buttons of the launch page beneath it. */
export function hideFirstScreen(): void {
  if (firstScreen) firstScreen.style.visibility = 'hidden'
}

/**
 * Replaces the launch picture with the skeleton of the home page, which is shown until `removeFirstScreen` is called.
 */
export function showHomeSkeleton(): void {
  document.documentElement.dataset.first = 'home'
  if (firstScreen) firstScreen.style.visibility = ''
}

export async function removeFirstScreen(): Promise<void> {
  const ended = firstScreen
  firstScreen = null
  await ended?.animate({ opacity: 0 }, 150).finished
  ended?.remove()
}
