import { createPinia, setActivePinia } from 'pinia'

export const globalStore = createPinia()
// The router's gate and the request client use the stores outside components too.
setActivePinia(globalStore)
