/** What index.html shows before the app can: the frame of the home page, or the launch picture. */
let frame = document.querySelector('.first')

/** It stays over the pages, beneath toasts and loading masks, until the first page has something better to show. */
export function keepFirstScreen(): void {
  if (frame) document.querySelector('.app')?.append(frame)
}

export async function endFirstScreen(): Promise<void> {
  const ended = frame
  frame = null
  await ended?.animate({ opacity: 0 }, 150).finished
  ended?.remove()
}
