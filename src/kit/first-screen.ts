/** What index.html shows before the app can: the frame of the home page, or the launch picture. */
let frame = document.querySelector<HTMLElement>('.first')

/** It stays over the pages, beneath toasts and loading masks, until the first page has something better to show. */
export function keepFirstScreen(): void {
  if (frame) document.querySelector('.app')?.append(frame)
}

/** The launch page has buttons of its own beneath it. Shown again, it covers the change to the home page. */
export function showFirstScreen(isShown: boolean): void {
  if (frame) frame.style.visibility = isShown ? '' : 'hidden'
}

export async function endFirstScreen(): Promise<void> {
  const ended = frame
  frame = null
  await ended?.animate({ opacity: 0 }, 150).finished
  ended?.remove()
}
