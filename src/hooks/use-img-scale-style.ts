import { ref, toValue, watchEffect, type MaybeRefOrGetter } from 'vue'

/**
 * Returns the style that gives an element the proportions of a picture. The style is empty until the picture has
 * loaded.
 */
export function useImgScaleStyle({ src }: { src: MaybeRefOrGetter<string | undefined> }) {
  const style = ref('')
  watchEffect((onCleanup) => {
    const address = toValue(src)
    style.value = ''
    if (!address) return
    const image = new Image()
    image.onload = () => (style.value = `aspect-ratio: ${image.naturalWidth} / ${image.naturalHeight}`)
    onCleanup(() => (image.onload = null))
    image.src = address
  })
  return { getImgScaleStyle: () => style.value }
}
