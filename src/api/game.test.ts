import { expect, test, vi } from 'vitest'
import { minRequest } from '@/utils/request/min-request'
import { chickenApi } from './game'

const pages = vi.hoisted(() => [{ id: 'farm' }])
vi.mock('@/kit/pages', () => ({ router: { pages, back: vi.fn() } }))

test('a tap on a page that another one covers ends without a word, though the game lets nobody in', async () => {
  vi.spyOn(minRequest, 'get').mockImplementation(async () => {
    pages.push({ id: 'notices' })
    return { code: '0', data: '' }
  })
  await expect(chickenApi.renwuState()).rejects.toEqual({ message: '登录信息为空' })
})
