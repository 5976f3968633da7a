import { ref, type Ref } from 'vue'
import type { PositionInfo } from '@/api/types'
import { onShow } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/** Where guides are looked for: in the city that was chosen last, else where the member shops. */
const readCity = () => minCache.get<PositionInfo>('city') ?? minCache.get<PositionInfo>('location') ?? {}

export function useGuideCity(): Ref<PositionInfo> {
  const city = ref(readCity())
  onShow(() => void (city.value = readCity()))
  return city
}
