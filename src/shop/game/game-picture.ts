const addresses = import.meta.glob<string>('./pictures/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/** Returns the address of a picture for the mini-games, such as `gamePicture('egg')`. */
export const gamePicture = (name: string) => addresses[`./pictures/${name}.svg`]
