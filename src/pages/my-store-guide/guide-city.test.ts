/*
 * Checks how long a city chosen for shopping guides lasts, by mounting a new page for each
 * reading, so that the value comes from the cache and not from an earlier page's ref.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import type { ChosenCity } from '@/api/types'
import { globalStore } from '@/store'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { useGuideCity } from './guide-city'

// The city page answers at once: `chooseCity` stores 杭州市 without any navigation.
vi.mock('@/hooks', () => ({
  usePageResult: (_: string, receive: (city: ChosenCity) => void) => () => receive({ cityName: '杭州市' }),
}))

/** Opens a page that uses `useGuideCity`. Returns the city that it shows at first. */
function openPage() {
  let guide!: ReturnType<typeof useGuideCity>
  const page = defineComponent({ setup: () => ((guide = useGuideCity()), () => h('i')) })
  mount(page, { global: { plugins: [globalStore] } })
  return { cityName: guide.city.value.cityName, chooseCity: guide.chooseCity }
}

test('the city chosen for shopping guides stays chosen on the next page, but not for the next member', () => {
  minCache.set('location', { cityName: '上海市' })
  openPage().chooseCity()
  expect(openPage().cityName).toBe('杭州市')
  // Logging out must drop `guideCity`, so the next page falls back to the current area, 上海市.
  useLoginStore().logout()
  expect(openPage().cityName).toBe('上海市')
})
