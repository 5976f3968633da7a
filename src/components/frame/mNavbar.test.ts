/*
 * Mounts `mNavbar` with a page provided under `pageKey` and checks what the navbar writes to that
 * page: its title, and whether its top is dark.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { pageKey } from '@/kit/pages/hooks'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import mNavbar from './mNavbar.vue'

test('the navbar’s title becomes the title of its page', async () => {
  const page = createPage({ name: 'MyAddressSet', title: '编辑收货地址' } as PageRecord, {} as Route)
  const bar = mount(mNavbar, { props: { title: '新增收货地址' }, global: { provide: { [pageKey as symbol]: page } } })
  expect(page.title.value).toBe('新增收货地址')
  // Once the navbar has no title, the page goes back to the title of its record.
  await bar.setProps({ title: undefined })
  expect(page.title.value).toBe('编辑收货地址')
})

test('the phone’s status icons are light above a white navbar title, but not if the navbar is in a popup', async () => {
  const page = createPage({ name: 'MySign' } as PageRecord, {} as Route)
  const mountNavbar = (props: object) => mount(mNavbar, { props, global: { provide: { [pageKey as symbol]: page } } })

  const inPopup = mountNavbar({ color: '#fff', fixed: false })
  expect(page.hasDarkTop.value).toBe(false)

  const pageNavbar = mountNavbar({ color: '#fff' })
  // The popup’s navbar goes away after the page’s navbar has set the flag, and its removal must
  // not reset it.
  inPopup.unmount()
  expect(page.hasDarkTop.value).toBe(true)

  await pageNavbar.setProps({ color: '#262626' })
  expect(page.hasDarkTop.value).toBe(false)
})
