import { defineStore } from 'pinia'
import type { SearchGoods } from '@/api/search'

/** Products that the member has chosen for a post. */
export const useProductStore = defineStore('product', {
  state: () => ({ list: [] as SearchGoods[] }),
  actions: {
    setChooseProduct(list: SearchGoods[]) {
      this.list = [...list]
    },
  },
})
