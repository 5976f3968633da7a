import { defineStore } from 'pinia'

/** Counter that serves as an example of a store. */
export const useM1Store = defineStore('m1', {
  state: () => ({ count: 0 }),
  getters: { isEven: (state) => state.count % 2 === 0 },
  actions: {
    increase(step = 1) {
      this.count += step
    },
    decrease() {
      this.count--
    },
    increaseLater(step = 1) {
      setTimeout(() => this.increase(step), 1000)
    },
  },
})
