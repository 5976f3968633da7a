import { defineStore } from 'pinia'
import type { Id } from '@/api/types'

/** The products chosen for a post. */
export const useProductStore = defineStore('product', {
  state: () => ({ list: [] as { mpId: Id; [field: string]: unknown }[] }),
  actions: {
    setChooseProduct(list: { mpId: Id; [field: string]: unknown }[]) {
      this.list = [...list]
    },
  },
})
