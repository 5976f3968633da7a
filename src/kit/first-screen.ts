/** What index.html shows before the app can: the frame of the home page, or the launch picture. */
let frame = document.querySelector<HTMLElement>('.first')

/** It stays over the pages, beneath toasts and loading masks, until the first page has something better to show. */
export function keepFirstScreen(): void {
  if (frame) document.querySelector('.app')?.append(frame)
}

/** Whether the launch picture, or the home page's banner, has come. */
export const firstScreenShows = (part: 'launch' | 'picture'): boolean => !!frame?.querySelector(`.first__${part} img`)

/** The launch page has buttons of its own beneath it. */
export function hideFirstScreen(): void {
  if (frame) frame.style.visibility = 'hidden'
}

/** The launch picture gives way at once, however long the home page takes. */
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
