import { computed, reactive, shallowReactive } from 'vue'
import { getReleasePage, type CmsModule, type CmsPage, type CmsPageQuery } from '@/api/cms'
import { useRecord } from '@/hooks'
import { getMapInfo } from '@/store/shop'

interface CmsData {
  list: CmsModule[]
  detail: Omit<CmsPage, 'moduleList'>
}

/** Blocks that the app itself adds to the tab "我的". Their ids are negative, so that they differ from the server's. */
const localModules: CmsModule[] = ['share-income', 'maker-center'].map((templateCode, index) => ({
  id: -1 - index,
  pageId: '',
  templateCode,
  templateVariable: {},
}))

async function loadCmsPage(query: CmsPageQuery): Promise<CmsData | undefined> {
  const cityCode = query.cityCode || getMapInfo().cityCode
  const { data } = await getReleasePage({ ...query, cityCode })
  if (!data) return
  const { moduleList, ...detail } = data
  return { list: moduleList ?? [], detail }
}

/** Loads the modules of the tab "我的", and adds `localModules` before the module with the member's orders. */
export async function useCmsData(query: CmsPageQuery): Promise<CmsData> {
  const page = await loadCmsPage(query)
  if (!page) return shallowReactive({ list: [], detail: {} })
  const orders = page.list.findIndex(({ templateCode }) => templateCode === 'my-order')
  const insertIndex = orders < 0 ? page.list.length : orders
  const list = [...page.list.slice(0, insertIndex), ...localModules, ...page.list.slice(insertIndex)]
  return shallowReactive({ ...page, list })
}

/**
 * Loads the modules of a retailer-made page for an app page that uses only some of them. `list` is empty until they
 * have loaded.
 */
export function useCmsRelease(query: CmsPageQuery): CmsData & { readonly state: string; retry(): void } {
  const page = useRecord<CmsData>(async () => ({ data: await loadCmsPage(query) }), { loads: 'once' })
  return reactive({
    list: computed(() => page.data?.list ?? []),
    detail: computed(() => page.data?.detail ?? {}),
    state: computed(() => page.state),
    retry: () => void (page.state === 'failed' && page.reload()),
  })
}
