/*
 * Checks the finished pages as a request would receive them, not the templates. The modules of all
 * pages are collected once, when the file loads, and the first two tests search them for dead
 * links and repeated ids. The last test requests a page again, since it changes the shop mode in
 * the shared world.
 */
import { existsSync } from 'node:fs'
import { expect, it } from 'vitest'
import type { CmsLink, CmsModule } from '@/api/cms'
import { cmsNamedPages } from '@/router/cms-named-pages'
import { adverts, categories, productAndSkuById, shopModes } from '../world'
import { cmsPages, findReleasedPage } from '.'

const withModulesInTabs = (modules: CmsModule[]): CmsModule[] =>
  modules.flatMap((module) => [
    module,
    ...withModulesInTabs((module.templateVariable.tabs ?? []).flatMap((tab: { modules: CmsModule[] }) => tab.modules)),
  ])
const allModules = cmsPages.flatMap(({ id, type }) => withModulesInTabs(findReleasedPage({ id, type })!.moduleList))

/**
 * Searches objects and arrays at any depth. A value under a key that ends in "link" counts as a
 * link and isn't searched further; an empty one, such as a title without `more`, is skipped.
 */
function linksIn(value: unknown): CmsLink[] {
  if (typeof value !== 'object' || !value) return []
  const found = Object.entries(value).flatMap(([key, inner]) =>
    /link$/i.test(key) && inner ? [inner] : linksIn(inner),
  )
  return found as CmsLink[]
}

function hasExistingTarget({ type, data, ref: [ref] = [] }: CmsLink) {
  // An address such as `/pages/chicken/game?id=1` is looked up as `src/pages/chicken/game.vue`,
  // relative to the directory in which the tests run.
  if (type === 1) return existsSync(`src${data!.split('?')[0]}.vue`)
  if (type === 2) return !!productAndSkuById(ref.mpId)
  if (type === 3) return !!data
  if (type === 4) return cmsNamedPages.some(({ label, path }) => label === data && path)
  if (type === 5) return categories.some(({ id }) => id === ref.id)
  return type === 6 && cmsPages.some((page) => page.id === ref.id && page.type === ref.type)
}

it('all links of the retailer-made pages lead to pages, goods and categories that exist', () => {
  const links = linksIn([allModules, adverts])
  // Guards against a search that finds nothing, with which the next check would pass without
  // testing a link.
  expect(links.length).toBeGreaterThan(100)
  expect(links.filter((link) => !hasExistingTarget(link))).toEqual([])
})

it('no two modules have the same id', () => {
  const ids = allModules.map(({ id }) => id)
  // `indexOf` gives the first position of an id, so only repetitions remain and a failure prints
  // them.
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([])
})

it('the points mall of a single store leaves out headings above goods that the store doesn’t sell', () => {
  const titlesInStore = (storeId: number) =>
    findReleasedPage({ type: 3, storeId })!.moduleList.flatMap(
      ({ templateVariable }) => templateVariable.titleName ?? [],
    )
  expect(titlesInStore(1001)).toContain('只要积分')
  // This changes shared state and isn't undone, so the check of store 1001 has to come before it,
  // and tests added below would run in the new mode.
  shopModes[0].domainMode = 2
  expect(titlesInStore(1002)).toEqual(['积分试手气'])
})
