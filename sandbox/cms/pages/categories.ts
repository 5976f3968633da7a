import { block, red, searchBox } from '../blocks'
import type { Page } from '../page'

const panel = (style: number) =>
  block('platform-category', {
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

const search = () => searchBox({ marginTop: 8, marginBottom: 8 }, 'platform-search')

const ofPlatform: Page = { id: 123, type: 23, blocks: () => [search(), panel(1)] }
const ofSingleStore: Page = { id: 128, type: 28, blocks: () => [search(), panel(3)] }

export default [ofPlatform, ofSingleStore]
