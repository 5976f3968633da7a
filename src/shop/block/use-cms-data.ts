import { computed, reactive, shallowReactive } from 'vue'
import { getReleasePage, type CmsModule, type CmsPage, type CmsPageQuery } from '@/api/cms'
import { useRecord } from '@/hooks'
import { getMapInfo } from '@/store/shop'

interface CmsData {
  list: CmsModule[]
  /** The page without its modules. */
  detail: Omit<CmsPage, 'moduleList'>
}

/** The app adds these blocks to the mine tab by itself. Their ids can't meet those of the server. */
const localModules: CmsModule[] = ['share-income', 'maker-center'].map((templateCode, index) => ({
  id: -1 - index,
  pageId: '',
  templateCode,
  templateVariable: {},
}))

async function fetchPage(query: CmsPageQuery): Promise<CmsData | undefined> {
  const cityCode = query.cityCode || getMapInfo().cityCode
  const { data } = await getReleasePage({ ...query, cityCode })
  if (!data) return
  const { moduleList, ...detail } = data
  return { list: moduleList ?? [], detail }
}

/** The modules of the mine tab, for a page that lays them out itself. */
export async function useCmsData(query: CmsPageQuery): Promise<CmsData> {
  const page = await fetchPage(query)
  if (!page) return shallowReactive({ list: [], detail: {} })
  const orders = page.list.findIndex(({ templateCode }) => templateCode === 'my-order')
  const place = orders < 0 ? page.list.length : orders
  const list = [...page.list.slice(0, place), ...localModules, ...page.list.slice(place)]
  return shallowReactive({ ...page, list })
}

/** The modules of a page, for one that picks some of them. Empty until they have come; `retry` asks again if they failed to. */
export function useCmsRelease(query: CmsPageQuery): CmsData & { readonly state: string; retry(): void } {
  const page = useRecord<CmsData>(async () => ({ data: await fetchPage(query) }), { ask: 'once' })
  return reactive({
    list: computed(() => page.data?.list ?? []),
    detail: computed(() => page.data?.detail ?? {}),
    state: computed(() => page.state),
    retry: () => void (page.state === 'failed' && page.reload()),
  })
}
