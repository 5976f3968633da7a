import { beforeEach, expect, test } from 'vitest'
import { minCache } from './min-cache'
import { currentUser, isSameUser, updateOwnersOfUnsettledEntries } from './current-user'

beforeEach(() => minCache.clear())

type Known = { ut?: string; mobile?: string; memberId?: number }
/** Changes the login that is in the cache. The notes about requests without a response stay. */
function logInAs(known: Known = {}) {
  updateOwnersOfUnsettledEntries() // the app does this at each logout
  for (const key of ['ut', 'mobile', 'memberId'] as const) minCache.delete(key)
  for (const [key, value] of Object.entries(known)) minCache.set(key as 'ut', value as string)
}
const saveUnsettledEntry = () => minCache.set('unsettledDeeds', [{ name: 'coupon', by: currentUser() }])
const isEntryOwn = () => minCache.get('unsettledDeeds')!.some(({ by }) => isSameUser(by, currentUser()))

const byNumber = { mobile: '13800000000' }
const byOther = {}
test.each([
  ['a number', 'a number', byNumber, byNumber],
  ['a number', 'an account of another app', byNumber, byOther],
  ['an account of another app', 'a number', byOther, byNumber],
  ['an account of another app', 'the same', byOther, byOther],
])(
  'a request that was sent after a login by %s is recognised as the same member’s after a login by %s',
  (_, __, first, next) => {
    logInAs({ ut: 'a', ...first })
    saveUnsettledEntry()
    logInAs({ ut: 'a', ...first, memberId: 7 })
    expect(isEntryOwn()).toBe(true)

    logInAs()
    expect(isEntryOwn()).toBe(false)
    logInAs({ ut: 'b', mobile: '13900000000', memberId: 8 })
    expect(isEntryOwn()).toBe(false)

    logInAs({ ut: 'c', ...next })
    expect(isEntryOwn()).toBe(first === byNumber && next === byNumber) // without the same number, only the `memberId` shows who has logged in, and it is stored later than the login
    logInAs({ ut: 'c', ...next, memberId: 7 })
    expect(isEntryOwn()).toBe(true)
    expect(JSON.stringify(minCache.get('unsettledDeeds'))).not.toContain('13800000000')
  },
)

test('a member who takes over a mobile number isn’t mistaken for its former owner', () => {
  logInAs({ ut: 'a', ...byNumber, memberId: 7 })
  saveUnsettledEntry()
  logInAs({ ut: 'b', ...byNumber, memberId: 8 })
  expect(isEntryOwn()).toBe(false)
  logInAs({ ut: 'c', memberId: 7 })
  expect(isEntryOwn()).toBe(true)
})
