const addresses = import.meta.glob<string>('../assets/pictures/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/**
 * Returns the address of a picture in `assets/pictures`, such as `picture('gift')`. Pictures that are needed in one
 * place only are in `assets/drawings`.
 */
export const picture = (name: string): string | undefined => addresses[`../assets/pictures/${name}.svg`]
