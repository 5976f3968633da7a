/*
 * Clicks a benefit and then its link, if there is one, and compares the arguments that reach the
 * two mocked navigation functions. A case without `opens` expects that neither is called, whether
 * the link is missing or does nothing.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { navTo } from '@/router/nav-helper'
import { navToWebView } from '@/router/open-url'
import myVipCenterUse from './myVipCenterUse.vue'

vi.mock('@/router/nav-helper', () => ({ navTo: vi.fn() }))
vi.mock('@/router/open-url', () => ({ navToWebView: vi.fn() }))

test.each([
  { linkUrl: '/pages/coupon/center?tab=1', opens: [['/pages/coupon/center', { tab: '1' }]] },
  { linkUrl: 'pages/my-sign/index', opens: [['/pages/my-sign/index', {}]] },
  { linkUrl: 'https://elsewhere.example/help?id=1', opens: [['https://elsewhere.example/help?id=1']] },
  { linkUrl: '//elsewhere.example/help' },
  { linkUrl: 'javascript:alert(1)' },
  { linkUrl: undefined },
])(
  'a member benefit opens its link $linkUrl only if that is a page of the app or a full https address',
  async ({ linkUrl, opens = [] }) => {
    const list = [{ name: '会员价', picUrl: '', information: '以会员价购买', linkUrl }]
    const interests = mount(myVipCenterUse, { props: { list } })
    await interests.get('.interests__interest').trigger('click')
    expect(interests.text()).toContain('以会员价购买')
    const link = interests.find('.interests__link')
    if (link.exists()) await link.trigger('click')
    // Both call lists are joined, so a link that opened twice, or by both functions, would fail
    // here too.
    expect([...vi.mocked(navTo).mock.calls, ...vi.mocked(navToWebView).mock.calls]).toEqual(opens)
    // The mocks are shared by all cases. Without this, the next case would also count these calls.
    vi.clearAllMocks()
  },
)
