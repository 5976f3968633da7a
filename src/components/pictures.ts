const urls = import.meta.glob<string>('../assets/pictures/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/**
 * Returns the URL of a picture in `assets/pictures`, such as `picture('gift')`. Pictures in `assets/drawings` are
 * imported directly instead, by the few components that need them.
 */
export const picture = (name: string): string | undefined => urls[`../assets/pictures/${name}.svg`]
