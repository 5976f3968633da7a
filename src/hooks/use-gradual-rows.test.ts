import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref, useTemplateRef } from 'vue'
import { pageKey } from '@/kit/pages'
import { useGradualRows } from './use-gradual-rows'

/** Time passes only while rows are drawn, and frames come when a test says so. */
const phone = vi.hoisted(() => ({ now: 0, frames: [] as (() => void)[] }))
vi.mock('@/kit/next-task', () => ({ nextFrame: () => new Promise<void>((draw) => phone.frames.push(draw)) }))
const settle = () => new Promise((done) => setTimeout(done))
async function drawFrame() {
  for (const draw of phone.frames.splice(0)) draw()
  await settle()
}

const sum = (sizes: number[]) => sizes.reduce((all, size) => all + size, 0)
const room = (list: Element, side: 'Top' | 'Bottom') => parseFloat((list as HTMLElement).style[`padding${side}`]) || 0
const heightOf = (element: Element): number =>
  Number(element.id) || sum([...element.children].map(heightOf)) + room(element, 'Top') + room(element, 'Bottom')
function topOf(element: Element): number {
  const parent = element.parentElement
  if (!parent) return 0
  const siblings = [...parent.children]
  const above = siblings.slice(0, siblings.indexOf(element)).map(heightOf)
  return topOf(parent) - parent.scrollTop + room(parent, 'Top') + sum(above)
}
beforeEach(async () => {
  await drawFrame()
  vi.spyOn(performance, 'now').mockImplementation(() => phone.now)
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return heightOf(this)
  })
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    return new DOMRect(0, topOf(this), 390, heightOf(this))
  })
})

/** Lists of one component, one under the other. */
function showLists(lengths: number[], timeOfRow: number, heightOfRow = (_at: number) => 100) {
  const Row = defineComponent({
    props: { height: { type: Number, required: true } },
    setup(row) {
      phone.now += timeOfRow
      return () => h('li', { id: row.height })
    },
  })
  const List = defineComponent({
    props: { length: { type: Number, required: true } },
    setup(list) {
      const rows = useGradualRows(
        () => Array.from({ length: list.length }, (_, at) => at),
        useTemplateRef<HTMLElement>('root'),
      )
      return () =>
        h(
          'ul',
          { ref: 'root' },
          rows.value.map((at) => h(Row, { key: at, height: heightOfRow(at), 'data-at': at })),
        )
    },
  })
  const isTop = ref(true)
  const listeners: (() => void)[] = []
  const on = (_: string, listener: () => void) => (listeners.push(listener), () => {})
  const root = mount(
    defineComponent({
      props: { lengths: { type: Array<number>, default: lengths } },
      setup: (all) => () =>
        h(
          'div',
          all.lengths.map((length) => h(List, { length })),
        ),
    }),
    { global: { provide: { [pageKey as symbol]: { isTop, on } } } },
  )
  const lists = () => root.findAll('ul').map(({ element }) => element as HTMLElement)
  return {
    root,
    lists,
    shown: () => lists().map((list) => list.childElementCount),
    showPage(isShown: boolean) {
      isTop.value = isShown
      if (isShown) for (const listener of listeners) listener()
    },
  }
}

test.each([
  [1, 50],
  [10, 5],
  [80, 1],
])('of rows that take %i ms each come %i in a frame', async (time, inFrame) => {
  const { shown } = showLists([200], time)
  await settle()
  expect(shown()).toEqual([inFrame])
  await drawFrame()
  expect(shown()).toEqual([2 * inFrame])
})

test('the lists of a page share the time, from top to bottom', async () => {
  const { shown } = showLists([7, 2, 20], 10)
  await settle()
  expect(shown()).toEqual([5, 0, 0])
  await drawFrame()
  expect(shown()).toEqual([7, 2, 1])
})

test('there is room for the missing rows, and none for what has gone', async () => {
  const { root, lists, shown } = showLists([10, 20], 10)
  await settle()
  expect([shown(), lists().map(heightOf)]).toEqual([
    [5, 0],
    [1000, 2000],
  ])
  await root.setProps({ lengths: [3, 6] })
  await settle()
  expect(lists().map(heightOf)).toEqual([300, 600])
  await drawFrame()
  await drawFrame()
  expect([shown(), lists().map(heightOf)]).toEqual([
    [3, 6],
    [300, 600],
  ])
})

test('a page that nobody sees waits, and goes on when it is back', async () => {
  const { shown, showPage } = showLists([20], 10)
  await settle()
  showPage(false)
  await drawFrame()
  expect(shown()).toEqual([5])
  showPage(true)
  await settle()
  expect(shown()).toEqual([10])
})

test.each([
  ['the end', 8000 - window.innerHeight, 1, 39],
  ['the middle of a list', 2000, 0, 20],
  ['another list', 4300, 1, 3],
])('who has scrolled to %s sees rows there first, and they stay in their place', async (_, place, list, at) => {
  const { root, lists, shown } = showLists([40, 40], 10, (row) => (row < 5 ? 100 : 85))
  await settle()
  root.element.scrollTop = place
  await drawFrame()
  const row = lists()[list].querySelector(`[data-at="${at}"]`)!
  const before = topOf(row)
  expect(before).toBeGreaterThanOrEqual(0)
  expect(before).toBeLessThan(window.innerHeight)
  for (let frame = 0; frame < 16; frame++) {
    await drawFrame()
    expect(topOf(row)).toBe(before)
  }
  expect(shown()).toEqual([40, 40])
})

test.each([
  ['beside a row that is drawn', 2090],
  ['where drawn rows are taken away', 1400, 30],
  ['to another list', 4470],
])('who scrolls on a slow phone %s never waits for more than one row', async (_, place, drawn = 1) => {
  const { root, shown } = showLists([40, 40], 50, (at) => (at ? 40 : 100))
  await settle()
  for (let frame = 1; frame < drawn; frame++) await drawFrame()
  root.element.scrollTop = place
  for (let frame = 0; frame < 80; frame++) {
    const before = phone.now
    await drawFrame()
    expect(phone.now - before).toBeLessThanOrEqual(50)
  }
  expect(shown()).toEqual([40, 40])
})
