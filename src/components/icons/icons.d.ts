/**
 * Types an icon import that ends in `?raw` as a string of SVG markup.
 */
declare module '~icons/*?raw' {
  const svg: string
  export default svg
}
