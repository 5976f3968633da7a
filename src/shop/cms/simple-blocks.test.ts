/*
 * Mounts single blocks with small settings and checks what a shopper sees, where a tap leads and
 * what is reported. The router, the link handler, the request and the scroll hook are mocked, so a
 * test reads the calls from `push`, `jump` and `track` and scrolls by calling `scroll.to` itself.
 * `mountBlock` passes the settings as `templateVariable` and everything else as further props.
 * `beforeEach` clears the calls and sets the screen size again, since these are shared by all
 * tests.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import type { CmsModule } from '@/api/cms'
import { linkTypes } from '@/api/codes/page'
import { systemInfo } from '@/kit/system'
import '@/store'
import { useAppStore } from '@/store/modules/app'
import { minRequest } from '@/utils/request/min-request'
import exampleTemplateAdvertisingSwiper from './exampleTemplateAdvertisingSwiper.vue'
import exampleTemplateCoupon from './exampleTemplateCoupon.vue'
import exampleTemplateImgMap from './exampleTemplateImgMap.vue'
import exampleTemplateImgTextNav from './exampleTemplateImgTextNav.vue'
import exampleTemplateMagicCubeImage from './exampleTemplateMagicCubeImage.vue'
import exampleTemplateNavBar from './exampleTemplateNavBar.vue'
import exampleTemplateSearch from './exampleTemplateSearch.vue'
import exampleTemplateSingleImage from './exampleTemplateSingleImage.vue'
import exampleTemplateSuspension from './exampleTemplateSuspension.vue'
import exampleTemplateSwiper from './exampleTemplateSwiper.vue'
import exampleTemplateTitle from './exampleTemplateTitle.vue'
import exampleTemplateVideo from './exampleTemplateVideo.vue'

/**
 * Vitest runs the mock factories before the ordinary constants of this module exist. `vi.hoisted`
 * creates these values early enough for them.
 */
const { push, jump, scroll } = vi.hoisted(() => ({
  push: vi.fn(),
  jump: vi.fn(),
  scroll: { to: undefined! as (scroll: { scrollTop: number }) => void },
}))
vi.mock('@/kit/next-task', () => ({ nextTask: async () => {}, nextFrame: async () => {} }))
// Shows `bizValue` as text, so that a test can read what would be shared.
vi.mock('../share/mShare.vue', () => ({ default: { props: ['bizValue'], template: '<i>{{ bizValue }}</i>' } }))
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn() } }))
vi.mock('@/router/cms-link', () => ({ cmsLinkJump: jump }))
// Keeps the real exports and replaces just the two hooks below.
vi.mock('@/kit/pages', async (load) => ({
  ...(await load<object>()),
  useRouter: () => ({ push }),
  // Stores the handler instead of listening to a page. If several blocks register one, the last
  // one wins, so a test should mount the block it wants to scroll last.
  onPageScroll: (handler: typeof scroll.to) => (scroll.to = handler),
}))

const link = { type: 2, ref: [{ mpId: 123 }] }
const itemObject: CmsModule = { id: 7, pageId: 1, templateCode: '', templateVariable: {} }
const mountBlock = (block: Component, templateVariable: object, props: object = {}) =>
  mount(block, { props: { templateVariable, ...props } })

const track = vi.fn()
beforeEach(() => {
  vi.clearAllMocks()
  // The blocks report taps through the store, so the spy has to be in place before a block is
  // tapped.
  useAppStore().userBehaviorTrack = track
  // The expected heights of the carousel depend on this width.
  systemInfo.windowWidth = 375
  systemInfo.statusBarHeight = 44
})

test('a tap on a block opens its link, and is reported if the block knows its module', async () => {
  const title = { titleName: '上新', style: 1, openJump: true, link }
  const zone = { src: '/a.png', list: [{ left: 0.5, width: 0.5, height: 1, link }] }
  const cube = { style: 1, magicCubes: [{ imgList: [{ imgSrc: '/a.png', link }] }] }
  await mountBlock(exampleTemplateTitle, title, { itemObject }).trigger('click')
  await mountBlock(exampleTemplateImgMap, zone, { itemObject }).get('button').trigger('click')
  await mountBlock(exampleTemplateMagicCubeImage, cube, { itemObject }).get('button').trigger('click')
  // The title and the image map report the id of their module, 7. The cube reports 123, the `mpId`
  // in the link.
  expect(track.mock.calls.map(([{ module_content_id }]) => module_content_id)).toEqual([7, 7, 123])
  // Without `itemObject` there is no module to report, so the count stays at three. The link is
  // still opened, as the fourth call of `jump`.
  await mountBlock(exampleTemplateTitle, title).trigger('click')
  expect(track).toHaveBeenCalledTimes(3)
  expect(jump.mock.calls).toEqual([[link], [link], [link], [link]])
})

test.each([
  ['below each other', exampleTemplateSingleImage, (picture: object) => ({ style: 1, list: [picture] })],
  [
    'beside each other',
    exampleTemplateSingleImage,
    (picture: object) => ({ style: 2, arrangeStyle: 1, list: [picture] }),
  ],
  [
    'in a cube',
    exampleTemplateMagicCubeImage,
    (picture: object) => ({ style: 1, magicCubes: [{ imgList: [picture] }] }),
  ],
  ['with zones', exampleTemplateImgMap, (picture: object) => ({ src: '/a.png', list: [picture] })],
  ['that take turns', exampleTemplateSwiper, (picture: object) => ({ list: [picture] })],
])('screen readers read pictures %s by the name of the page that they open', (_, block, settings) => {
  // Mounts a new block for each link and returns the label of its first button.
  const labelFor = (link?: object | null) =>
    mountBlock(block, settings({ imgSrc: '/a.png', link }))
      .get('button')
      .attributes('aria-label')
  expect(labelFor({ type: linkTypes.namedPage, data: '砍价页' })).toBe('砍价页')
  expect(labelFor({ type: linkTypes.keyword, data: '帐篷' })).toBe('帐篷')
  // A product, a plain address and a missing link have no name to read out. The label must then be
  // a general one, not the address or an empty text.
  for (const unnamed of [link, { type: linkTypes.address, data: 'https://a.cn' }, null, undefined])
    expect(labelFor(unnamed)).toMatch(/^(查看详情|入口1)$/)
})

test('a tap on a title without a link is reported, but opens nothing', async () => {
  // The settings contain a link but not `openJump`, so the link must not be used.
  await mountBlock(exampleTemplateTitle, { titleName: '上新', link }, { itemObject }).trigger('click')
  expect(track).toHaveBeenCalledOnce()
  expect(jump).toHaveBeenCalledWith(undefined)
})

test('the search block opens the search with its first word, even while another one is shown', async () => {
  vi.useFakeTimers()
  // Two words are needed, so that the block has another one to change to.
  vi.mocked(minRequest.get).mockResolvedValue({
    code: '0',
    data: { searchHotWordList: [{ keyword: '草莓' }, { keyword: '帐篷' }] },
  })
  const settings = { searchWordsType: 2, marginTop: 20, marginBottom: 12 }
  const search = mountBlock(exampleTemplateSearch, settings, { pageType: 3, fixed: true })
  expect(search.emitted('searchTop')).toEqual([[94]])
  // Long enough for the second word to appear. The tap below must still send the first one.
  await vi.advanceTimersByTimeAsync(3000)
  expect(search.text()).toContain('帐篷')
  await search.get('button').trigger('click')
  // The search gets 18 as its `pageType`, not the 3 that the block was given.
  expect(push).toHaveBeenCalledWith({ name: 'Search', params: { placeholder: '草莓', pageType: 18 } })
  vi.useRealTimers()
})

test.each([
  ['the app itself', { shareType: 68, pageId: 7 }, ''],
  ['a page', { shareType: 69, pageId: 7, pageType: 2 }, '{"id":7,"type":2}'],
])('the share button in the navigation bar shares %s', async (_, props, value) => {
  const bar = mountBlock(exampleTemplateNavBar, { style: 2, titleType: 1, showRight: true, showShare2: true }, props)
  // `get` throws as long as the button isn't there, and `waitFor` tries again until it no longer
  // does.
  await vi.waitFor(() => bar.get('[aria-label=分享]').trigger('click'))
  await vi.waitFor(() => expect(bar.get('i').text()).toBe(value))
})

test('a carousel is as high as its first picture, whose size is known from the URL or after loading', async () => {
  // Reads the inline style, because the test checks the height that the block sets, not a measured
  // one.
  const shownHeight = (swiper: ReturnType<typeof mountBlock>) => swiper.get<HTMLElement>('.swiper').element.style.height
  // The size in the file name gives 375 * 300 / 750 = 150.
  expect(shownHeight(mountBlock(exampleTemplateSwiper, { list: [{ imgSrc: '/banner_750x300.png' }] }))).toBe('150px')
  const unknown = mountBlock(exampleTemplateSwiper, { list: [{ imgSrc: '/banner.png' }, { imgSrc: '/other.png' }] })
  // Height used as long as the size of the first picture is unknown.
  expect(shownHeight(unknown)).toBe('100px')
  await flushPromises()
  const [first, second] = unknown.findAll('img')
  // These properties of an image are read-only, so they are defined on the element itself.
  Object.defineProperties(second.element, { naturalWidth: { value: 100 }, naturalHeight: { value: 100 } })
  await second.trigger('load')
  // A square second picture would make the carousel 375 high if it counted.
  expect(shownHeight(unknown)).toBe('100px')
  Object.defineProperties(first.element, { naturalWidth: { value: 750 }, naturalHeight: { value: 500 } })
  await first.trigger('load')
  // 375 * 500 / 750 = 250, now from the size of the loaded picture.
  expect(shownHeight(unknown)).toBe('250px')
})

test.each([
  ['its pictures', [{ picture: { img: '/a.png', link } }, { picture: {} }, undefined], 1],
  ['nothing without any', [undefined], 0],
])('an advert shows %s', async (_, contents, count) => {
  // Of the three materials in the first case, one has an image, one has an empty `picture` and one
  // has no content at all. Just the first may be rendered.
  const adMaterialList = contents.map((material_content) => ({ type: 1, material_content }))
  vi.mocked(minRequest.get).mockResolvedValue({ code: '0', data: { adInfos: [{ adMaterialList }] } })
  const advert = mountBlock(exampleTemplateAdvertisingSwiper, { adId: 5 })
  await flushPromises()
  expect(advert.findAll('img')).toHaveLength(count)
})

test.each([
  ['#f5f5f5', false],
  ['#fff7ea', true],
])('there is space between the coupons and their title if its background is %s: %s', (floorBgColor, isBand) => {
  const coupons = mountBlock(
    exampleTemplateCoupon,
    { showFloorTitle: true, floorTitle: '先领券', floorBgColor },
    { moduleId: 7 },
  )
  // Checks the class that stands for the space, not a distance.
  expect(coupons.find('.coupons__floor--band').exists()).toBe(isBand)
})

test('all coupons of the same promotion are shown', async () => {
  // Same `hermesId`, different `id`. A list that told coupons apart by `hermesId` would lose one
  // of them.
  const listObj = [1, 2].map((id) => ({ id, hermesId: 9, subType: 3501, faceValue: 10 * id }))
  vi.mocked(minRequest.get).mockResolvedValueOnce({ code: '0', data: { listObj } })
  const coupons = mountBlock(exampleTemplateCoupon, { style: 1, rowCouponNum: 2 }, { moduleId: 8 })
  await flushPromises()
  expect(coupons.findAll('.ticket__amount').map((amount) => amount.text())).toEqual(['¥10', '¥20'])
})

test('an advert disappears if there is none any more after a reload', async () => {
  const material = { type: 1, material_content: { picture: { img: '/a.png' } } }
  vi.mocked(minRequest.get).mockResolvedValue({ code: '0', data: { adInfos: [{ adMaterialList: [material] }] } })
  const advert = mountBlock(exampleTemplateAdvertisingSwiper, { adId: 5 })
  await flushPromises()
  // This response has no `adInfos` at all, so the old pictures must go although nothing replaces
  // them.
  vi.mocked(minRequest.get).mockResolvedValue({ code: '0', data: {} })
  // The reload follows a change of `refresh`. Passing `false` first makes sure that `true` is a
  // change.
  for (const refresh of [false, true]) await advert.setProps({ refresh })
  await flushPromises()
  expect(advert.find('img').exists()).toBe(false)
})

test.each([
  { scollType: 1, picture: '/pages.png', records: 1 },
  { scollType: 2, picture: '/strip.png', records: 0 },
])('the navigation block of type $scollType shows $picture and reports $records taps', async (kind) => {
  // The entry has both pictures, so the test shows which one each type prefers: `imgSrc` for type
  // 1 and `img` for type 2.
  const list = [[{ name: '上新', imgSrc: '/pages.png', img: '/strip.png' }]]
  const nav = mountBlock(exampleTemplateImgTextNav, { scollType: kind.scollType, column: 4, list }, { itemObject })
  expect(nav.get('img').attributes('src')).toContain(kind.picture)
  await nav.get('button').trigger('click')
  await flushPromises()
  expect(track).toHaveBeenCalledTimes(kind.records)
})

test('a video isn’t cropped, and its sound button follows the player', async () => {
  const block = mountBlock(exampleTemplateVideo, { video: { url: '/a.mp4' }, pageMargin: 100, showAutoPlay: true })
  const video = block.get('video')
  expect(video.element.style.objectFit).toBe('contain')
  // The label names what a tap would do, not the current state, so a muted video offers to turn
  // the sound on.
  expect(block.get('.cms-video__sound').attributes('aria-label')).toBe('打开声音')
  video.element.muted = false
  // The test changes the player directly and sends the event itself. The button has to follow the
  // player even if it wasn't tapped.
  await video.trigger('volumechange')
  expect(block.get('.cms-video__sound').attributes('aria-label')).toBe('静音')
})

/**
 * `steps` are scroll positions, or "rest" for half a second without scrolling. `expectedStates` contains the state of
 * the floating button after each step.
 */
test.each([
  { scrollStyle: 1, steps: [1000, 'rest', 1100, 'rest', 300], expectedStates: ['', 'shown', '', 'shown', ''] },
  { scrollStyle: 2, steps: [801, 'rest', 800], expectedStates: ['shown', 'shown', ''] },
  {
    scrollStyle: 3,
    steps: [1200, 'rest', 1300, 'rest', 1400, 300, 'rest'],
    expectedStates: ['', 'shown', 'tucked', 'shown', 'tucked', 'tucked', ''],
  },
  { scrollStyle: 4, steps: [1200, 'rest'], expectedStates: ['', ''] },
])(
  'the floating button of type $scrollStyle appears and hides as the page scrolls',
  async ({ scrollStyle, steps, expectedStates }) => {
    vi.useFakeTimers()
    const block = mountBlock(exampleTemplateSuspension, { scrollStyle, showClose: true, data: {} })
    // Returns an empty text both for a button that isn't rendered and for one that is hidden by
    // its style.
    const buttonState = () => {
      const button = block.find<HTMLElement>('.cms-suspension')
      if (!button.exists() || button.element.style.display === 'none') return ''
      return button.classes('cms-suspension--tucked') ? 'tucked' : 'shown'
    }
    const states: string[] = []
    for (const step of steps) {
      // Half a second without scrolling is what makes the button notice that the page rests.
      if (step === 'rest') await vi.advanceTimersByTimeAsync(500)
      else scroll.to({ scrollTop: step as number })
      // Lets Vue update the page before the state is read.
      await flushPromises()
      states.push(buttonState())
    }
    // Type 1 shows the button only at rest far down the page. Type 2 depends on the position
    // alone: 801 shows it, 800 doesn't. Type 3 tucks it away during scrolling, so at 300 it is
    // still tucked and disappears with the next rest. Type 4 doesn't show it in these steps.
    expect(states).toEqual(expectedStates)
    vi.useRealTimers()
  },
)

test('a floating button that was closed stays closed', async () => {
  const block = mountBlock(exampleTemplateSuspension, { scrollStyle: 2, showClose: true, data: {} })
  scroll.to({ scrollTop: 900 })
  await flushPromises()
  await block.get('[aria-label=关闭]').trigger('click')
  // Going to the top and down again would bring back a button of type 2 that was merely hidden.
  scroll.to({ scrollTop: 0 })
  scroll.to({ scrollTop: 900 })
  await flushPromises()
  expect(block.find('.cms-suspension').exists()).toBe(false)
  // The tap on the close button must not count as a tap on the floating button and open its link.
  expect(jump).not.toHaveBeenCalled()
})
