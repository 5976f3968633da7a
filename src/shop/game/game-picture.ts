const addresses = import.meta.glob<string>('./pictures/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/** What the games are drawn with: `gamePicture('egg')`. */
export const gamePicture = (name: string) => addresses[`./pictures/${name}.svg`]
