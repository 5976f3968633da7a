/*
 * Sends requests to the sandbox's `app` without opening a port, and checks what shoppers get back,
 * from the login to the control calls that steer a test. The tests import the same records that
 * the services work on, so they can look up an order, a chat or a sent code directly and compare
 * it with a response. A success has the code '0', while refusals and errors have other codes, so
 * several tests only check that the code isn't '0'.
 */
import { describe, expect, it, vi } from 'vitest'
import { app } from './app'
import { encrypted, logInMember, newShopper, origin } from './testing'
import { chats, hour, moveClock, orders, products, sentVerificationCodes } from './world'
import { isFreshProduct } from './world/goods/price'
import { promotionOf } from './world/promotion/promotions'

/**
 * No test calls `logIn` on this shopper. The test of the orders relies on that, since it expects a
 * 401 for it.
 */
const guest = newShopper()

describe('login', () => {
  const info = '/crm-web/frontapi/member/info/get'

  it('needs the right password, and lasts until the logout', async () => {
    const shopper = newShopper()
    expect((await shopper.logIn('13800000000', 'wrong')).code).not.toBe('0')
    expect((await shopper.get(info)).statusCode).toBe(401)
    await shopper.logIn()
    expect((await shopper.get(info)).data).toMatchObject({ mobile: '138****0000', nickname: '小满' })
    // Searches the whole response as text, so a password would also be found in a nested field.
    expect(JSON.stringify(await shopper.get(info))).not.toContain('password')
    await shopper.post('/membra-web/frontapi/login/logout/update')
    expect((await shopper.get(info)).statusCode).toBe(401)
  })

  it('registers a new mobile number, and accepts each SMS code only once', async () => {
    const mobile = '13712345678'
    await guest.post('/membra-web/frontapi/captchas/mobile/add', { mobile: await encrypted(mobile), scene: 6 })
    // Read from the sandbox's own records, since the response to the request above isn't what
    // brings the code.
    const captchas = sentVerificationCodes[0].code
    // Encrypts the number anew for each attempt. A repeated encrypted number is refused as such,
    // so the last attempt would fail even if codes could be used twice.
    const logInWithCode = async (captchas: string) =>
      guest.post('/membra-web/frontapi/login/captchas/update', { mobile: await encrypted(mobile), captchas })
    // A wrong guess comes first, which shows that it doesn't use up the real code.
    expect((await logInWithCode('000000')).code).not.toBe('0')
    expect((await logInWithCode(captchas)).data).toMatchObject({ isNew: true, mobile })
    expect((await logInWithCode(captchas)).code).not.toBe('0')
  })

  it('refuses an encrypted mobile number that was sent before', async () => {
    // Encrypted only once, so both requests carry the very same text. The first one succeeds, so
    // the second can't fail because of the number itself.
    const fields = { mobile: await encrypted('13800000000'), scene: 6 }
    expect((await guest.post('/membra-web/frontapi/captchas/mobile/add', fields)).code).toBe('0')
    expect((await guest.post('/membra-web/frontapi/captchas/mobile/add', fields)).code).not.toBe('0')
  })

  it('is accepted with requests of the app, but not with images, frames or pages that the browser loads', async () => {
    const shopper = newShopper()
    await shopper.logIn()
    // `handleRequest` reads the login cookie only if a script has sent the request, which this
    // header tells. For an image, the token stays undefined, no member is found, and the code
    // isn't '0'.
    const isLoggedInForRequestKind = async (dest: string) =>
      (await shopper.call(info, { headers: { 'sec-fetch-dest': dest } })).code === '0'
    const kinds = ['empty', 'websocket', 'image', 'iframe', 'document']
    expect(await Promise.all(kinds.map(isLoggedInForRequestKind))).toEqual([true, true, false, false, false])
  })

  it('refuses the mini-games’ token for the shop’s services', async () => {
    const shopper = newShopper()
    await shopper.logIn()
    const { data } = await shopper.get('/membra-web/frontapi/game/getTokenByUserId')
    // Replaces the login by a token that the sandbox has issued to the same member, but for the
    // games. Being genuine isn't enough to be accepted here.
    shopper.useToken(data)
    expect((await shopper.get(info)).statusCode).toBe(401)
  })
})

describe('orders', () => {
  const detail = '/oms-api/frontapi/myorder/detail/get'

  it('are shown only to the member who placed them', async () => {
    const [owner, other] = [newShopper(), newShopper()]
    await owner.logIn()
    await other.logIn('13900000000')
    const orderCode = orders[1].code
    expect((await owner.get(detail, { orderCode })).data.orderCode).toBe(orderCode)
    // Names the owner's id on purpose: the member has to come from the session, not from a
    // parameter that anyone can fill in.
    expect((await other.get(detail, { orderCode, userId: orders[1].memberId })).code).not.toBe('0')
    expect((await guest.get(detail, { orderCode })).statusCode).toBe(401)
  })

  it('are cancelled within an hour if neither the price nor a deposit is paid', async () => {
    const shopper = newShopper()
    await shopper.logIn()
    // Asks the service instead of counting the records, since `handleRequest` brings all orders up
    // to date before it calls a service. The request after the clock has moved therefore already
    // sees the cancellations.
    const unpaidOrderCount = async () => (await shopper.get('/oms-api/frontapi/myorder/count/get')).data.unPay
    const before = await unpaidOrderCount()
    moveClock(hour)
    // Two of the four unpaid orders aren't cancelled, since their deposit is already paid.
    expect([before, await unpaidOrderCount()]).toEqual([4, 2])
  })
})

describe('prices', () => {
  // Asks for a single id, so the list of prices has its row at index 0.
  const priceRowOf = async (id: number, areaCode: number) =>
    (await guest.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids: id, areaCode })).data[0]
  const productIdNamed = (name: string) => products.find((product) => product.name.includes(name))!.id

  it('of fresh goods depend on the region, and Tibet can’t order these goods', async () => {
    const [shanghai, beijing, tibet] = [310115, 110105, 540102]
    // The test needs apples that are in no promotion, since a promotion has the same price in all regions. Which apples
    // these are changes by the hour.
    const apples = products.find((product) => isFreshProduct(product) && !promotionOf(product))!.id
    expect((await priceRowOf(apples, beijing)).salePriceWithTax).toBeGreaterThan(
      (await priceRowOf(apples, shanghai)).salePriceWithTax,
    )
    expect(await priceRowOf(apples, tibet)).toMatchObject({ canAddCart: false })
    // The counterpart to the apples: a phone isn't fresh, so its price has to be the same in both
    // regions.
    const phone = productIdNamed('影像旗舰手机')
    expect((await priceRowOf(phone, tibet)).salePriceWithTax).toBe((await priceRowOf(phone, shanghai)).salePriceWithTax)
  })

  it('are returned for every product of a long list that is sent as a POST', async () => {
    const ids = products.map(({ id }) => id)
    const { data } = await guest.post('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })
    // Compares the ids in their order, so a missing, repeated or misplaced row fails the test.
    expect(data.map(({ mpId }: { mpId: number }) => mpId)).toEqual(ids)
  })
})

describe('pictures', () => {
  it('get a URL on the requested host when they are uploaded, and load from it', async () => {
    const shopper = newShopper()
    await shopper.logIn()
    const form = new FormData()
    form.append('file', new File([new Uint8Array([1, 2, 3])], 'me.png', { type: 'image/png' }))
    const { data } = await shopper.call('/api/frontapi/common/file/add', { method: 'POST', body: form })
    expect(data.url.startsWith(`${origin}/sandbox-img/upload/`)).toBe(true)
    // Saves the URL in the member's record and reads it back, since pictures have to keep a
    // loadable URL on this way, too.
    await shopper.post('/crm-web/frontapi/member/info/update', { headPicUrl: data.url })

    const { headPicUrl } = (await shopper.get('/crm-web/frontapi/member/info/get')).data
    expect(headPicUrl).toBe(data.url)
    // Loaded without the shopper, so without a login, and by the URL exactly as the service
    // returned it.
    const picture = await app.request(headPicUrl)
    expect(picture.headers.get('content-type')).toBe('image/png')
    expect(new Uint8Array(await picture.arrayBuffer())).toEqual(new Uint8Array([1, 2, 3]))
  })

  it('can’t bring scripts in, neither as an uploaded HTML file nor by a banner’s text', async () => {
    const form = new FormData()
    form.append('file', new File(['<script>alert(1)</script>'], 'a.html', { type: 'text/html' }))
    expect((await guest.call('/api/frontapi/common/file/add', { method: 'POST', body: form })).code).not.toBe('0')
    // The text is a part of the path, so it's sent as `%3Cscript%3E`. The picture must not contain
    // it as a tag again after decoding.
    const banner = await app.request(`/sandbox-img/banner/brand_702_300__${encodeURIComponent('<script>')}_`)
    expect(await banner.text()).not.toContain('<script>')
  })
})

describe('a request that the browser repeats', () => {
  it('is carried out once, unless the service has failed', async () => {
    const [chat] = chats
    const before = chat.lines.length
    const body = new URLSearchParams({ chat: chat.id, text: '我的订单到哪了' })
    const headers = { 'Idempotency-Key': 'question' }
    // Each call has the same key and the same login. `respondOnce` joins the two, so both have to
    // match for a request to count as a repetition.
    const send = () => guest.call('/chat-service/line', { method: 'POST', body, headers })
    // Keeps the expected error out of the test's output, since `handleRequest` prints it.
    vi.spyOn(console, 'error').mockImplementationOnce(() => {})
    // Fails only the first call, within the service. `respondOnce` then forgets the key, so the
    // next request is handled anew instead of getting the stored error.
    vi.spyOn(chats, 'find').mockImplementationOnce(() => {
      throw new Error('no chats')
    })
    expect((await send()).code).toBe('500')
    // Sends both before either has an answer. The second finds the promise of the first and waits
    // for it, and the third request below gets the same finished response.
    const [first, second] = await Promise.all([send(), send()])
    expect(first.code).toBe('0')
    expect([second, await send()]).toEqual([first, first])
    expect(chat.lines).toHaveLength(before + 2) // the question and its answer
  })
})

describe('the sandbox’s control for tests', () => {
  const path = '/search/frontapi/hotWord/list'

  it('lists requests with their parsed query and body, but without the login token', async () => {
    const shopper = newShopper()
    await shopper.logIn()
    await guest.call('/sandbox/control/requests', { method: 'DELETE' })
    // The path begins with two slashes here, which `servicePathOf` reduces to one, so the request
    // is listed under `path` like the other. The repeated `ids` become a list, and `place[city]`
    // becomes a nested object.
    await shopper.call(`/${path}?ids=1&ids=2&place%5Bcity%5D=3&one=4`)
    await shopper.call(path, { method: 'POST', body: new URLSearchParams({ mobile: '5' }) })
    const { data } = await guest.get('/sandbox/control/requests', { path })
    expect(data).toMatchObject([
      { method: 'GET', hasUt: true, cookies: ['ut'], query: { ids: ['1', '2'], place: { city: '3' }, one: '4' } },
      { method: 'POST', body: { mobile: '5' } },
    ])
  })

  it('hides tokens and passwords in the listed requests, also within URLs and JSON texts', async () => {
    const page = 'https://shop.test/#/game?level=3&token=s3cret'
    // Hides the same secret in many ways: in a URL's fragment, in an encoded URL, in a list, in an
    // object, and in JSON within JSON. The empty password has to stay visible as empty.
    const body = {
      page,
      back: encodeURIComponent(page),
      member: [{ ut: 's3cret', name: '小满' }],
      record: JSON.stringify({ payPassword: 's3cret', kind: JSON.stringify({ ut: 's3cret' }) }),
      ticket: { id: 's3cret' },
      password: '',
    }
    // `output` ends with `ut`, the name of the login token, but has to stay readable. Names must
    // therefore not be matched by their ending.
    await guest.post(`${path}?gameToken=s3cret&output=json`, body)
    const { data } = await guest.get('/sandbox/control/requests', { path })
    expect(JSON.stringify(data)).not.toContain('s3cret')
    expect(data[0]).toMatchObject({ query: { output: 'json' }, body: { member: [{ name: '小满' }], password: '' } })
    expect(data[0].body.page).toBe('https://shop.test/#/game?level=3&token=(hidden)')
    // This token is in a response, not in a request, so it's the sandbox's page below that could
    // reveal it.
    const { data: gameToken } = await (await logInMember()).get('/membra-web/frontapi/game/getTokenByUserId')
    const shown = await (await app.request('/sandbox/')).text()
    expect([shown.includes('s3cret'), shown.includes(gameToken)]).toEqual([false, false])
  })

  it('shows the latest responses on the sandbox’s page, but to a story only its own', async () => {
    const headers = { 'x-story': 'shown' }
    const loadOperatorPage = async (init?: RequestInit) => (await app.request('/sandbox/', init)).text()
    const reply = { code: '0', data: ['<b>毛巾</b>'] }
    await guest.call('/sandbox/control/answers', { method: 'POST', body: JSON.stringify({ path, reply }), headers })
    await guest.call(path, { headers })
    // Sent without a story, so its error message may appear on the general page, but not on the
    // page of the story 'shown'.
    await guest.get('/hermes-web/nowhere')
    const [ours, all] = [await loadOperatorPage({ headers }), await loadOperatorPage()]
    // The reply contains a tag, which the page has to show as text, so the test looks for its
    // escaped form.
    expect([ours, all].map((page) => page.includes('&lt;b&gt;毛巾'))).toEqual([true, true])
    expect([ours, all].map((page) => page.includes('沙盒没有此接口'))).toEqual([false, true])
  })

  it('can replace, delay and break the next responses', async () => {
    // The plans are used up in the order in which they're made: two replaced responses, one
    // delayed, one broken. The fifth request is answered normally again.
    await guest.post('/sandbox/control/answers', { path, times: 2, reply: { code: '599', message: 'x' } })
    await guest.post('/sandbox/control/answers', { path, delay: 60 })
    await guest.post('/sandbox/control/answers', { path, fails: true })
    expect([(await guest.get(path)).code, (await guest.get(path)).code]).toEqual(['599', '599'])
    const start = performance.now()
    // This plan has only a delay and no reply, so the service still answers after the wait. The
    // limit below is 10 ms shorter than the delay, as timers aren't exact.
    expect((await guest.get(path)).code).toBe('0')
    expect(performance.now() - start).toBeGreaterThan(50)
    // Uses `app.request` to see the status, since a broken response has an empty body without a
    // code.
    expect((await app.request(path)).status).toBe(502)
    expect((await guest.get(path)).code).toBe('0')
  })

  it('keeps the planned responses and listed requests of parallel stories apart', async () => {
    const [one, other] = ['one', 'other'].map((story) => ({ headers: { 'x-story': story } }))
    const plan = JSON.stringify({ path, reply: { code: '599' } })
    await guest.call('/sandbox/control/answers', { method: 'POST', body: plan, ...one })
    // Neither a request without a story nor one of another story may use up the plan, which is
    // still there for its own story afterwards.
    expect([(await guest.get(path)).code, (await guest.call(path, other)).code]).toEqual(['0', '0'])
    expect((await guest.call(path, one)).code).toBe('599')
    // Planning the response was also a call of this story, but `controlRoutes` handles it before
    // `handleRequest` could list it.
    expect((await guest.call('/sandbox/control/requests', one)).data).toHaveLength(1)
  })

  it('names the path of a request that the sandbox has no service for', async () => {
    expect((await guest.get('/hermes-web/nowhere')).message).toContain('/hermes-web/nowhere')
  })
})
