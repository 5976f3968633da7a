import { getCommissionAccount } from '@/api/distribution'
import type { Route, Target } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'

/** These begin with "My" and are still open to everybody: a friend's gift or call for help leads there. */
const open = new Set(['MyDiscountCodeReceive', 'MyOrderHelp', 'MyCouponReceive', 'MyCouponResult'])
const closed = new Set([
  'ProductArrivalNotice',
  'OrderConfirm',
  'ProductConsultPublish',
  'ProductQaPublish',
  'ActivityMyPrize',
])

export const needsLogin = (name: string) => closed.has(name) || (/^my./i.test(name) && !open.has(name))

const toLogin = (to: Route): Target => ({
  name: 'UserLogin',
  // A field of the wanted page that is itself named `redirect` must not replace the way back.
  params: { ...to.query, redirect: to.name },
})

async function loadSettings() {
  try {
    await useAppStore().getAppBaseInfo()
  } catch (error) {
    console.error('router beforeEachError:', error) // the page opens all the same, and the next one asks again
  }
}

async function loadMember(to: Route): Promise<Target | void> {
  const login = useLoginStore()
  try {
    if (!login.userInfo.id) await login.getUserInfo()
    if (to.name === 'MyDistributionApply' && minCache.get('ut')) {
      const { data } = await getCommissionAccount({ userId: login.userInfo.id })
      if (data.isCommission) return { name: 'MyDistributionCenter' }
    }
  } catch (error) {
    console.error('router beforeEachError:', error)
  }
  // The server may have ended the login meanwhile.
  if (!minCache.get('ut')) return admit(to)
}

/** Asked before every page. It waits only when something must be fetched, so that a tap opens its page at once. */
export function guard(to: Route): Target | void | Promise<Target | void> {
  if (to.name === 'Preload') return // the splash is there to wait behind
  return minCache.get('appInfo') ? admit(to) : loadSettings().then(() => admit(to))
}

function admit(to: Route): Target | void | Promise<Target | void> {
  if (!minCache.get('ut')) return needsLogin(to.name) ? toLogin(to) : undefined
  const isKnown = !!useLoginStore().userInfo.id
  if (!isKnown || to.name === 'MyDistributionApply') return loadMember(to)
}
