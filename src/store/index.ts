import { createPinia, setActivePinia } from 'pinia'

export const globalStore = createPinia()
// Makes the stores usable outside of components, such as in the router's `guard` and the request client.
setActivePinia(globalStore)
