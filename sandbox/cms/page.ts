import type { CmsModule } from '@/api/cms'
import { singleStoreFilter, storeById, type Store } from '../world'
import type { Block } from './blocks'

export interface CmsPageTemplate {
  /** The ids of the page's blocks begin with this id. */
  id: number
  /** Type of the page, one of `CmsPageType`. */
  type: number
  bgColor?: string
  bgImg?: string
  /**
   * Returns the blocks of the page. Called for each request, so that times and goods are up to date. A block that is
   * left out must be replaced by `undefined`, since blocks get their ids by position.
   */
  blocks: (context: PageContext) => (Block | undefined)[]
}

export interface PageContext {
  /** Store that the request names, or else the retailer's main store. */
  store: Store
}

export const pageContextOf = (query: Record<string, any>): PageContext => ({
  store: storeById(query.storeId) ?? storeById(1001)!,
})

interface BlockWithId extends Block {
  id: number
}

/**
 * Gives each block an id that is unique over all pages, since requests for a block's rows name only this id. Blocks
 * within tabs get the ids between those of the page's own blocks.
 */
function withIds(blocks: (Block | undefined)[], firstId: number, step: number): BlockWithId[] {
  return blocks.flatMap((block, blockIndex) => {
    if (!block) return []
    const id = firstId + blockIndex * step
    const groups = block.templateVariable.tabs as { modules: Block[] }[] | undefined
    if (!groups) return { ...block, id }
    const inner = groups.map((group, groupIndex) => ({
      ...group,
      modules: withIds(group.modules, id + 1 + groupIndex * 10, 1),
    }))
    return { ...block, id, templateVariable: { ...block.templateVariable, tabs: inner } }
  })
}

/** Removes the titles above empty lists of goods. In a single-store app, goods of other stores don't count. */
function withoutTitlesOfEmptyLists(blocks: (Block | undefined)[], { store }: PageContext) {
  const isEmptyGoodsList = (block?: Block) =>
    !!block?.goods && !block.goods().some(singleStoreFilter({ storeId: store.id }))
  return blocks.map((block, index) =>
    block?.templateCode === 'title' && isEmptyGoodsList(blocks[index + 1]) ? undefined : block,
  )
}

const blocksWithIdsOf = (page: CmsPageTemplate, context: PageContext) =>
  withIds(withoutTitlesOfEmptyLists(page.blocks(context), context), page.id * 10_000 + 100, 100)

const toModule = (page: CmsPageTemplate, { id, templateCode, templateVariable }: BlockWithId): CmsModule => {
  const groups = templateVariable.tabs as { modules: BlockWithId[] }[] | undefined
  const tabs = groups?.map((group) => ({ ...group, modules: group.modules.map((module) => toModule(page, module)) }))
  return {
    id,
    pageId: page.id,
    templateCode,
    templateVariable: tabs ? { ...templateVariable, tabs } : templateVariable,
  }
}

export const toReleasedPage = (page: CmsPageTemplate, context: PageContext) => ({
  bgColor: page.bgColor,
  bgImg: page.bgImg,
  moduleList: blocksWithIdsOf(page, context).map((module) => toModule(page, module)),
})

export function findBlock(page: CmsPageTemplate, moduleId: number, context: PageContext): Block | undefined {
  const all = blocksWithIdsOf(page, context).flatMap((module) => {
    const groups = (module.templateVariable.tabs ?? []) as { modules: BlockWithId[] }[]
    return [module, ...groups.flatMap(({ modules }) => modules)]
  })
  return all.find(({ id }) => id === moduleId)
}
