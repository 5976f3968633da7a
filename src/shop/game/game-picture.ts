const urls = import.meta.glob<string>('./pictures/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/** Returns the url of a picture for the mini-games, such as `gamePictureUrl('egg')`. */
export const gamePictureUrl = (name: string) => urls[`./pictures/${name}.svg`]
