import { computed, shallowRef } from 'vue'
import { getReleasePage, type CmsModule } from '@/api/cms'
import type { Id } from '@/api/types'
import { noteFailure } from '@/utils/failures'

const productPage = 24

/** The next product page most likely looks like the last one, and can be drawn before its own layout has come. */
const lastLayout = shallowRef<CmsModule[]>([])

/** The page's blocks, in the order in which the retailer has laid them out. */
export function useLayout() {
  const moduleList = shallowRef(lastLayout.value)
  const settingsOf = (templateCode: string) =>
    moduleList.value.find((module) => module.templateCode === templateCode)?.templateVariable

  async function loadLayout(mpId: Id, cityCode?: Id) {
    try {
      const { data } = await getReleasePage({ type: productPage, terminal: 2, mpId, cityCode })
      const modules = data?.moduleList ?? []
      if (JSON.stringify(modules) !== JSON.stringify(moduleList.value)) moduleList.value = modules
      lastLayout.value = modules
    } catch (error) {
      noteFailure('product layout', error)
    }
  }

  return {
    moduleList,
    settingsOf,
    loadLayout,
    hasBlock: (templateCode: string) => !!settingsOf(templateCode),
    headSettings: computed(() => settingsOf('product-info') ?? { mode: 2 }),
  }
}
