/*
 * Checks that paging through a goods block gives each product once, both for the whole block and
 * for each of its categories. The helper finds the block's id on a page, then the test requests
 * pages until `totalPage` is reached.
 */
import { describe, expect, it } from 'vitest'
import { newShopper } from '../testing'

const guest = newShopper()

/** Returns the id of the first block with this code on a retailer-made page. */
async function findModuleId(type: number, templateCode: string) {
  const { data } = await guest.get('/api/frontapi/cms/page/release/get', { type, terminal: 2 })
  return data.moduleList.find((module: { templateCode: string }) => module.templateCode === templateCode).id
}

describe('goods of a module', () => {
  const list = '/api/frontapi/cms/module/product/list'
  type Row = { mpId: number; categoryId: number }

  it('are listed page by page without repeats, also within a category', async () => {
    const moduleId = await findModuleId(3, 'goods-recommend')
    const loadAllPages = async (query: Record<string, number>) => {
      const first = (await guest.get(list, { moduleId, currentPage: 1, itemsPerPage: 12, ...query })).data
      const rows: Row[] = first.listObj
      for (let currentPage = 2; currentPage <= first.totalPage; currentPage++)
        rows.push(...(await guest.get(list, { moduleId, currentPage, itemsPerPage: 12, ...query })).data.listObj)
      // A product that is repeated in place of another makes the set smaller than `total`.
      expect(new Set(rows.map(({ mpId }) => mpId)).size).toBe(first.total)
      return { rows, categories: first.navCategoryList as { categoryId: number }[] }
    }
    const { rows, categories } = await loadAllPages({})
    // With 12 rows per page, more than 12 rows prove that the loop over later pages has run.
    expect(rows.length).toBeGreaterThan(12)
    const byCategory = await Promise.all(categories.map(({ categoryId }) => loadAllPages({ categoryId })))
    // A product listed under two of the categories would raise this sum, and one that is in none
    // of them would lower it.
    expect(byCategory.flatMap(({ rows }) => rows).length).toBe(rows.length)
  })
})
