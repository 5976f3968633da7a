/*
 * Makes two category pages from the same two blocks, a search box above a category panel. The
 * helpers hold all the shared settings, so an edit there reaches both pages.
 */
import { makeBlock, red, searchBoxBlock } from '../blocks'
import type { CmsPageTemplate } from '../page'

/**
 * Only `style` differs between the callers: 1 on the first page, 3 on the second.
 */
const categoryPanelBlock = (style: number) =>
  makeBlock('platform-category', {
    style,
    categoryStyle: 128,
    showMenu: true,
    leftStyle: 1,
    color: '#666666',
    activeFontColor: red,
    activeColor: red,
    buyBtn: true,
    showSales: true,
    showLabel: true,
    goodSell: true,
    scribingPrice: true,
    buyButtonColor: red,
    buyButtonStyle: 'add-cart',
  })

const platformSearchBlock = () => searchBoxBlock({ marginTop: 8, marginBottom: 8 }, 'platform-search')

const platformCategories: CmsPageTemplate = {
  id: 123,
  type: 23,
  blocks: () => [platformSearchBlock(), categoryPanelBlock(1)],
}
const singleStoreCategories: CmsPageTemplate = {
  id: 128,
  type: 28,
  blocks: () => [platformSearchBlock(), categoryPanelBlock(3)],
}

export default [platformCategories, singleStoreCategories]
