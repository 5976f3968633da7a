import { useRouter } from '@/kit/pages'

/** What is gone doesn't come back by asking again. */
const gone = /不存在|没有找到|^您没有|不属于|已(被)?(删除|下架|结束|解散|失效|关闭|取消|解绑)/

/** What to offer in the place of something that isn't here: to ask again where that can help, else the shop. */
export function useWayOn() {
  const router = useRouter()
  return (reason: string | undefined, retry?: () => unknown) =>
    gone.test(reason ?? '')
      ? { buttonTxt: '去逛逛', onClick: () => void router.pushTab('Index') }
      : retry && { buttonTxt: '重试', onClick: () => void retry() }
}
