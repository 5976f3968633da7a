// @vitest-environment node
import { beforeEach, describe, expect, it } from 'vitest'
import { app } from '../app'
import { encrypted, newShopper } from '../testing'
import {
  addPuzzle,
  day,
  demo,
  hour,
  moveClock,
  orders,
  outsideAccounts,
  puzzles,
  sentCodes,
  solvePuzzle,
} from '../world'

const member = '/membra-web/frontapi/member'
const verifi = '/membra-web/frontapi/verifi'
const captchas = '/membra-web/frontapi/captchas'
/**
 * Shared by all tests, and none calls `use` or `logIn` on it. Tests that need a member make a
 * shopper of their own.
 */
const guest = newShopper()
type Shopper = typeof guest

/**
 * Takes the first entry for a number or address, so it relies on that entry being the code that
 * still counts when several were sent. `to` is the full plain text, not the encrypted or masked
 * form. If nothing was sent, this throws, so a refused sending fails here and not at the later
 * check.
 */
const codeFor = (to: string) => sentCodes.find((sent) => sent.to === to)!.code

/** A new member with this number, logged in. */
async function join(mobile: string) {
  // The control call answers with a login token for this number, and `use` hands it to the new
  // shopper. The same number can join repeatedly: the e-mail case below does so with `other` for
  // each attempt.
  const shopper = newShopper()
  shopper.use((await guest.post('/sandbox/control/session', { mobile })).data.ut)
  return shopper
}

/**
 * Trades a texted code for the ticket that services expect as `identification`. The first request
 * names no number, so the code goes to the member's own mobile. `mobile` only serves to find that
 * code and must therefore be the current number of `shopper`. Both requests need the same scene.
 */
async function proveBySms(shopper: Shopper, mobile: string, scene: number): Promise<string> {
  await shopper.post(`${captchas}/mobile/login/add`, { scene })
  return (await shopper.post(`${verifi}/mobile/login/get`, { captchas: codeFor(mobile), scene })).data
}

/**
 * Returns the whole response, so that callers can check whether the password was accepted. The
 * ticket must be of scene 4, the one for pay passwords.
 */
async function setPayPassword(shopper: Shopper, mobile: string, digits: string) {
  const payPassword = await encrypted(digits)
  const identification = await proveBySms(shopper, mobile, 4)
  return shopper.post(`${member}/password/pay/update`, { payPassword, confirmPayPassword: payPassword, identification })
}

/**
 * Needs two proofs: a ticket from the member's mobile, and a code that was sent to the new
 * address. Both are for scene 7.
 */
async function bindEmail(shopper: Shopper, mobile: string, email: string) {
  const identification = await proveBySms(shopper, mobile, 7)
  await shopper.post(`${captchas}/email/add`, { email: await encrypted(email), scene: 7 })
  const fields = { email: await encrypted(email), captchas: codeFor(email), identification }
  return shopper.post('/membra-web/frontapi/bind/email/update', fields)
}

/**
 * Solves a new puzzle by reading its solution from the sandbox's own `puzzles`. `miss` shifts the
 * answer away from the right place: the tests below expect 3 to be accepted and 20 to be refused.
 * An accepted answer has the proof in `data.captchaVerification`.
 */
async function slide(miss = 0) {
  const { puzzleId } = (await guest.get(`${captchas}/puzzle/get`)).data
  const { left } = puzzles.find(({ id }) => id === puzzleId)!
  return guest.post(`${captchas}/puzzle/check`, { puzzleId, offset: left + miss })
}

// The tests share one world and change it, for example by emptying `orders` or moving the clock.
// The promise is returned so that vitest waits for the reset before a test starts.
beforeEach(() => guest.post('/sandbox/control/reset'))

describe('tickets', () => {
  const [mobile, other] = ['13700000001', '13700000002']

  // Each row has a name, the scene of its tickets, the path, and a function for all fields except
  // the ticket. It is a function because some fields need a code, which must be sent during the
  // test, after the reset.
  const changes: [string, number, string, () => Promise<object>][] = [
    [
      'login password',
      1,
      `${member}/password/update`,
      async () => {
        const password = await encrypted('Lumeno456')
        return { password, confirmPassword: password }
      },
    ],
    [
      'pay password',
      4,
      `${member}/password/pay/update`,
      async () => ({ payPassword: await encrypted('135790'), confirmPayPassword: await encrypted('135790') }),
    ],
    [
      'mobile',
      5,
      `${member}/modile/update`,
      async () => {
        // Runs anew for each attempt, so the code for the new number is right each time. The test
        // makes seven attempts, which stays within the ten codes that a number can get.
        await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted('13700000009'), scene: 5 })
        return { mobile: await encrypted('13700000009'), captchas: codeFor('13700000009') }
      },
    ],
    [
      'e-mail',
      7,
      '/membra-web/frontapi/bind/email/update',
      async () => {
        // Another member asks for this code, yet the owner can use it: it is tied to the address,
        // not to the session that requested it.
        await (await join(other)).post(`${captchas}/email/add`, { email: await encrypted('a@b.cn'), scene: 7 })
        return { email: await encrypted('a@b.cn'), captchas: codeFor('a@b.cn') }
      },
    ],
    ['deletion', 3, '/membra-web/frontapi/logoff/account/update', async () => ({ logoffReason: '1' })],
  ]

  it.each(changes)(
    'let a change of the %s through once, for their own member and scene',
    async (_, scene, path, fields) => {
      const [owner, stranger] = [await join(mobile), await join(other)]
      // Everything but the ticket is valid in each attempt, so a refusal can be put down to the
      // ticket alone.
      const ask = async (identification?: string) =>
        (await owner.post(path, { ...(await fields()), identification })).code
      expect(await ask()).not.toBe('0')
      expect(await ask('made-up')).not.toBe('0')
      // A ticket of the right member, but for another scene: 4 if the change needs 1, otherwise 1.
      expect(await ask(await proveBySms(owner, mobile, scene === 1 ? 4 : 1))).not.toBe('0')
      expect(await ask(await proveBySms(stranger, other, scene))).not.toBe('0')
      const identification = await proveBySms(owner, mobile, scene)
      // This ticket has not been used yet, so its age is the only reason to refuse it. The other
      // fields are created after the clock has moved and are still fresh.
      moveClock(hour)
      expect(await ask(identification)).not.toBe('0')

      // The first success uses the ticket up. This has to come last, since a successful deletion
      // also ends the owner's session.
      const fresh = await proveBySms(owner, mobile, scene)
      expect(await ask(fresh)).toBe('0')
      expect(await ask(fresh)).not.toBe('0')
    },
  )

  // Anyone can have a code sent to another number, and the code entered here is correct. The check
  // must still refuse it, because the number is not that of the member. Scene 12 is not in the
  // list: a bank card may have a mobile of its own, as its test below shows.
  it.each([1, 3, 4, 5, 7])('are not given for a number that isn’t the member’s, scene %i', async (scene) => {
    const owner = await join(mobile)
    await owner.post(`${captchas}/mobile/add`, { mobile: await encrypted(other), scene })
    const check = { mobile: await encrypted(other), captchas: codeFor(other), scene }
    expect((await owner.post(`${verifi}/mobile/notlogin/universal/get`, check)).code).not.toBe('0')
  })

  it('are given for codes of their own number and scene', async () => {
    const owner = await join(mobile)
    await owner.post(`${captchas}/mobile/login/add`, { scene: 4 })
    // The check with the wrong scene comes first and must not use up the code, since the same code
    // has to pass for scene 4 afterwards.
    const check = (scene: number) => owner.post(`${verifi}/mobile/login/get`, { captchas: codeFor(mobile), scene })
    expect((await check(3)).code).not.toBe('0')
    expect((await check(4)).code).toBe('0')
    const foreign = { mobile: await encrypted(other), scene: 4 }
    expect((await owner.post(`${captchas}/mobile/login/add`, foreign)).code).not.toBe('0')
  })
})

describe('passwords', () => {
  const needsPuzzle = async () =>
    (await guest.post('/membra-web/api/user/init.do', { mobile: demo.mobile })).data.needImgCaptcha
  // Returns only the code of the response: '0' for success, '1' for a refused login and '010149'
  // if a solved puzzle is missing.
  const logIn = async (password: string, captchaVerification?: string) => {
    const fields = { mobile: await encrypted(demo.mobile), password: await encrypted(password), captchaVerification }
    return (await guest.post('/membra-web/frontapi/login/password/update', fields)).code
  }

  it('ask for a solved puzzle after wrong tries, for each further one', async () => {
    expect(await needsPuzzle()).toBe(false)
    for (const _ of [1, 2, 3]) expect(await logIn('wrong')).toBe('1')
    expect(await needsPuzzle()).toBe(true)
    // Even the right password is refused without a puzzle, so the answer doesn't reveal that it
    // was right.
    expect(await logIn(demo.password)).toBe('010149')
    expect(await logIn(demo.password, 'made-up')).toBe('010149')

    expect((await slide(20)).code).not.toBe('0')
    const proof = (await slide(3)).data.captchaVerification
    // The wrong try uses up the proof. The next line sends the same proof with the right password
    // and is refused, so each further try costs a new puzzle.
    expect(await logIn('wrong', proof)).toBe('1')
    expect(await logIn(demo.password, proof)).toBe('010149')
    expect(await logIn(demo.password, (await slide()).data.captchaVerification)).toBe('0')
    // A successful login also clears the count of wrong tries.
    expect(await needsPuzzle()).toBe(false)
  })

  it('can’t be guessed on and on', async () => {
    for (let wrong = 0; wrong < 10; wrong++) {
      // Puzzles are made and solved directly in the world. Each try brings a new proof, so that it
      // is refused for its password and not for a missing puzzle.
      const { id, left } = addPuzzle()
      await logIn('wrong', solvePuzzle(id, left))
    }
    // The expected code is '1' and not '010149': after ten wrong tries the login itself is closed,
    // whatever the password. Two hours later the right password is enough, even without a puzzle.
    expect(await logIn(demo.password)).toBe('1')
    moveClock(2 * hour)
    expect(await logIn(demo.password)).toBe('0')
  })

  it('log other phones out when they change, and only the new one counts', async () => {
    const [phone, tablet] = [newShopper(), newShopper()]
    await phone.logIn()
    await tablet.logIn()
    const password = await encrypted('Lumeno456')
    const identification = await proveBySms(phone, demo.mobile, 1)
    await phone.post(`${member}/password/update`, { password, confirmPassword: password, identification })
    const info = '/crm-web/frontapi/member/info/get'
    // The phone that made the change stays logged in, while the tablet gets status 401.
    expect([(await phone.get(info)).code, (await tablet.get(info)).statusCode]).toEqual(['0', 401])
    expect([await logIn(demo.password), await logIn('Lumeno456')]).toEqual(['1', '0'])
  })

  it('are reset by a guest with a code, whom nothing is told in full', async () => {
    const asked = async () => ({ mobile: await encrypted(demo.mobile) })
    const owner = newShopper()
    await owner.logIn()
    // Without a bound address, there would be no e-mail to mask and no code by e-mail for the
    // reset below.
    await bindEmail(owner, demo.mobile, 'xiaoman@lumeno.cn')
    const ways = JSON.stringify((await guest.get(`${verifi}/way/logout/list`, await asked())).data)
    const { email } = (await guest.get('/crm-web/frontapi/member/info/email/logout/get', await asked())).data
    expect([ways.includes(demo.mobile), ways.includes('xiaoman'), email]).toEqual([false, false, 'xi***@lumeno.cn'])

    await guest.post(`${captchas}/email/logout/add`, { ...(await asked()), email: await encrypted(email), scene: 2 })
    const check = { ...(await asked()), captchas: codeFor('xiaoman@lumeno.cn'), scene: 2 }
    const identification = (await guest.post(`${verifi}/email/logout/get`, check)).data
    const fields = { password: await encrypted('new-one-1'), confirmPassword: await encrypted('new-one-1') }
    const reset = { ...fields, ...(await asked()), identification }
    expect((await guest.post(`${member}/password/logout/update`, reset)).code).toBe('0')
    expect(await logIn('new-one-1')).toBe('0')
  })
})

it('a pay password is set, counts at once and closes after five wrong tries', async () => {
  const mobile = '13700000001'
  const owner = await join(mobile)
  // Gives 2 if no pay password is set, 1 if the digits are right and 0 if they are wrong. A
  // refused request has no such value and gives undefined.
  const validate = async (digits: string) =>
    (await owner.post(`${verifi}/paypassword/validate/get`, { password: await encrypted(digits) })).data?.validated
  // Lists the types of proof that are offered for scene 4. Type 4 joins type 1 once a pay password
  // exists.
  const ways = async () => (await owner.get(`${verifi}/way/list`, { scene: 4 })).data.map(({ type }: any) => type)
  expect([await validate('135790'), await ways()]).toEqual([2, [1]])

  expect((await setPayPassword(owner, mobile, '135790')).code).toBe('0')
  expect((await owner.get('/crm-web/frontapi/member/password/pay/get')).data.hasSet).toBe(1)
  expect([await validate('135790'), await ways()]).toEqual([1, [1, 4]])
  for (const _ of [1, 2, 3, 4, 5]) expect(await validate('000000')).toBe(0)
  // The digits are right, but after five wrong tries the request gets no verdict at all.
  expect(await validate('135790')).toBeUndefined()
})

describe('codes', () => {
  const send = async (mobile: string, scene: number) =>
    (await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted(mobile), scene })).code

  it('are limited, and the latest alone counts', async () => {
    const mobile = '13700000001'
    await send(mobile, 6)
    const first = codeFor(mobile)
    // With the first code above, these nine make ten. The eleventh is refused with '010021', while
    // another number can still get codes, so the limit is per number.
    for (let more = 1; more < 10; more++) expect(await send(mobile, 6)).toBe('0')
    expect(await send(mobile, 6)).toBe('010021')
    expect(await send('13700000002', 6)).toBe('0')
    const fields = { mobile: await encrypted(mobile), captchas: first }
    // The first code was genuine, but later ones have replaced it.
    expect((await guest.post('/membra-web/frontapi/login/captchas/update', fields)).code).not.toBe('0')
  })

  it('register new numbers only, with the maker who recommended the shop', async () => {
    const mobile = '13700000001'
    const register = async () => {
      await send(mobile, 8)
      const fields = { mobile: await encrypted(mobile), captchas: codeFor(mobile), parentMakerNum: '800002' }
      return guest.post('/membra-web/frontapi/register/captchas/add', fields)
    }
    // Without a `makerNum`, asks which maker belongs to the mobile number: null before the
    // registration, '800002' after it. With a `makerNum`, asks whether that maker exists.
    const check = (fields: object) =>
      guest.post('/agent-web/frontapi/checkMakerNum', { makerMobile: mobile, ...fields })
    expect([(await check({})).data, (await check({ makerNum: '999999' })).code]).toEqual([null, '1'])
    expect((await register()).data).toMatchObject({ isNew: true, mobile })
    expect((await check({})).data).toBe('800002')
    expect((await register()).code).toBe('010124')
  })
})

it('an outside account is bound to a member once, and logs in by itself from then on', async () => {
  const mobile = '13700000001'
  const login = async (openId: string) =>
    (await guest.post('/membra-web/frontapi/login/wechat/app/update', { openId, token: openId })).data
  // `unionLoginId` comes from the login that reported `needBind`. It links the outside account to
  // the number that the code proves.
  const bind = async (unionLoginId: string) => {
    await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted(mobile), scene: 9 })
    const fields = { mobile: await encrypted(mobile), captchas: codeFor(mobile), unionLoginId }
    return guest.post('/membra-web/frontapi/bind/mobile/captchas/update', fields)
  }
  const first = await login('someone')
  expect(first).toMatchObject({ needBind: true, ut: '' })
  expect((await bind('made-up')).code).not.toBe('0')
  expect((await bind(first.unionLoginId)).data).toMatchObject({ isNew: true, mobile })
  // The number already has an account of this kind, so a second one is refused, although its
  // `unionLoginId` and code are valid.
  expect((await bind((await login('another')).unionLoginId)).code).not.toBe('0')

  const again = await login('someone')
  expect(again).toMatchObject({ needBind: false, mobile })
  const shopper = newShopper()
  shopper.use(again.ut)
  expect((await shopper.get('/membra-web/frontapi/bind/account/list')).data).toEqual([{ oauthSourceSystem: 1 }])
  expect((await shopper.get('/membra-web/frontapi/login/log/list')).data.listObj[0].memberLoginLogs).toHaveLength(2)
  await shopper.post('/membra-web/frontapi/bind/account/delete', { unionType: 1 })
  expect((await login('someone')).needBind).toBe(true)
})

it('a bank card is added by a code to its own mobile, and unbound with the pay password alone', async () => {
  const [mobile, cardMobile, number] = ['13700000001', '13700000005', '6222 0212 3456 7890 123']
  const cards = '/membra-web/frontapi/mybankcard'
  const [owner, stranger] = [await join(mobile), await join('13700000002')]
  const add = async (identification: string) => {
    const fields = { bankCardNo: await encrypted(number), mobile: await encrypted(cardMobile), identification }
    return (await owner.post(`${cards}/card/add`, fields)).code
  }
  // A ticket of the right scene, but from the member's own mobile. The card needs one from the
  // mobile that is given with it.
  expect(await add(await proveBySms(owner, mobile, 12))).not.toBe('0')
  await owner.post(`${captchas}/mobile/add`, { mobile: await encrypted(cardMobile), scene: 12 })
  const check = { mobile: await encrypted(cardMobile), captchas: codeFor(cardMobile), scene: 12 }
  expect(await add((await owner.post(`${verifi}/mobile/notlogin/universal/get`, check)).data)).toBe('0')

  const [card] = (await owner.get(`${cards}/card/list`)).data
  // The number has 19 digits without its spaces. All but the last four are hidden, which leaves 15
  // asterisks and 0123.
  expect(card).toMatchObject({ bankName: '工商银行', bankCardNo: `${'*'.repeat(15)}0123` })
  expect((await stranger.get(`${cards}/card/get`, { id: card.id })).code).not.toBe('0')

  await setPayPassword(owner, mobile, '135790')
  const remove = async (identification: string) =>
    (await owner.post(`${cards}/card/delete`, { id: card.id, identification })).code
  // The scene is right, but the ticket comes from a text message. Only one gained with the pay
  // password removes the card.
  expect(await remove(await proveBySms(owner, mobile, 13))).not.toBe('0')
  const proof = { password: await encrypted('135790'), scene: 13 }
  expect(await remove((await owner.post(`${verifi}/password/pay/login/get`, proof)).data)).toBe('0')
  expect((await owner.get(`${cards}/card/list`)).data).toEqual([])
})

it('an account is closed when nothing is open any more, and its number is free again', async () => {
  const owner = newShopper()
  await owner.logIn()
  // Returns the code of the first thing that prevents the closing: 2 while there are orders, then
  // 3 for a bound outside account, then 4. The test clears them in this order, since an earlier
  // one hides the later ones.
  const hurdle = async () => (await owner.post('/membra-web/frontapi/logoff/apply/add')).data.errorCode
  expect(await hurdle()).toBe(2)
  // Empties the array in place, because the services hold the same array.
  orders.splice(0)
  outsideAccounts.push({ provider: 'qq', openId: 'someone', memberId: 10001 })
  expect(await hurdle()).toBe(3)
  outsideAccounts.splice(0)
  expect(await hurdle()).toBe(4)

  // The demo member still has hurdle 4, so a new member without orders closes the account instead.
  const mobile = '13700000001'
  const other = await join(mobile)
  const identification = await proveBySms(other, mobile, 3)
  await other.post('/membra-web/frontapi/logoff/account/update', { logoffReason: '1', identification })
  expect((await other.get('/crm-web/frontapi/member/info/get')).statusCode).toBe(401)
  const asked = { mobile: await encrypted(mobile) }
  expect((await guest.get(`${verifi}/way/logout/list`, asked)).data).toEqual([])
})

it('a birthday is told once, and a mobile number changes twice a year', async () => {
  const owner = newShopper()
  await owner.logIn()
  const update = async (fields: object) => (await owner.post('/crm-web/frontapi/member/info/update', fields)).code
  expect([await update({ birthday: '1996-05-20', sex: 3 }), await update({ birthday: '2000-01-01' })]).toEqual([
    '0',
    '1',
  ])

  // Follows the member's current number. Tickets need a code sent to that number, so after a
  // successful change `proveBySms` must look under the new one.
  let mobile = demo.mobile
  const change = async (to: string) => {
    const identification = await proveBySms(owner, mobile, 5)
    await owner.post(`${captchas}/mobile/add`, { mobile: await encrypted(to), scene: 5 })
    const { code } = await owner.post(`${member}/modile/update`, {
      mobile: await encrypted(to),
      captchas: codeFor(to),
      identification,
    })
    if (code === '0') mobile = to
    return code
  }
  const codes = [await change('13900000000'), await change('13700000001'), await change('13700000002')]
  // The refused first change doesn't count towards the two of the year: the next two succeed, and
  // only the one after them is refused.
  expect([...codes, await change('13700000003')]).toEqual(['1', '0', '0', '1'])
  // 366 days are more than a year has passed, even if it is a leap year.
  moveClock(366 * day)
  expect(await change('13700000003')).toBe('0')
})

it('an avatar arrives as a data URL in a form, and only as a picture', async () => {
  // `URLSearchParams` escapes characters of base64 such as "+", which a form would otherwise turn
  // into a space and so damage the picture.
  const upload = (file: string) =>
    guest.call('/api/frontapi/common/file/string/add', { method: 'POST', body: new URLSearchParams({ file }) })
  const picture = Buffer.from([255, 216, 251, 239, 190])
  const { data } = await upload(`data:image/png;base64,${picture.toString('base64')}`)
  // Fetches the returned address from the app itself and compares the bytes, so the upload must be
  // stored unchanged and be served again.
  expect(Buffer.from(await (await app.request(data.url)).arrayBuffer())).toEqual(picture)
  expect((await upload('data:text/html;base64,PGI+')).code).not.toBe('0')
  expect((await upload('')).code).not.toBe('0')
})
