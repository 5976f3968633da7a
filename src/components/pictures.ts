const addresses = import.meta.glob<string>('../assets/pictures/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/** The address of a picture that we have drawn: `picture('gift')`. What a single page needs lies in `drawings`. */
export const picture = (name: string): string | undefined => addresses[`../assets/pictures/${name}.svg`]
