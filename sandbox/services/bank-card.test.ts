/*
 * Takes one bank card through adding, listing, a stranger's failed look-up and removal. The steps
 * build on one another, since the later requests use the id of the card added before them. Both
 * guarded actions are tried with the wrong kind of proof first and then with the right one.
 */
import { expect, it } from 'vitest'
import { verificationCodeFor, encrypted, logInOrRegister, proveIdentityBySms, setPayPassword } from '../testing'

const verifi = '/membra-web/frontapi/verifi'
const captchas = '/membra-web/frontapi/captchas'

it('adding a bank card needs an SMS code to the card’s mobile number, and removing it the pay password', async () => {
  const [mobile, cardMobile, number] = ['13700000001', '13700000005', '6222021234567890123']
  const cards = '/membra-web/frontapi/mybankcard'
  const [owner, stranger] = [await logInOrRegister(mobile), await logInOrRegister('13700000002')]
  const addCard = async (identification: string) => {
    const fields = {
      bankCardNo: await encrypted(number),
      mobile: await encrypted(cardMobile),
      bankCardType: '01',
      identification,
      userId: 1,
    }
    return (await owner.post(`${cards}/card/add`, fields)).code
  }
  // The scene is right, but the proof was obtained through the member's own number and not the
  // card's, so it must not be enough.
  expect(await addCard(await proveIdentityBySms(owner, mobile, 12))).not.toBe('0')
  await owner.post(`${captchas}/mobile/add`, { mobile: await encrypted(cardMobile), scene: 12 })
  const check = { mobile: await encrypted(cardMobile), captchas: verificationCodeFor(cardMobile), scene: 12 }
  expect(await addCard((await owner.post(`${verifi}/mobile/notlogin/universal/get`, check)).data)).toBe('0')

  const [card] = (await owner.get(`${cards}/card/list`)).data
  // The number has 19 digits, so 19 - 4 = 15 stars precede the last four.
  expect(card).toMatchObject({ bankName: '工商银行', bankCardNo: `${'*'.repeat(15)}0123` })
  expect((await stranger.get(`${cards}/card/get`, { id: card.id })).code).not.toBe('0')

  await setPayPassword(owner, mobile, '135790')
  const removeCard = async (identification: string) =>
    (await owner.post(`${cards}/card/delete`, { id: card.id, identification, userId: 1 })).code
  // An SMS proof for the right scene must not stand in for the pay password.
  expect(await removeCard(await proveIdentityBySms(owner, mobile, 13))).not.toBe('0')
  const proof = { password: await encrypted('135790'), scene: 13 }
  expect(await removeCard((await owner.post(`${verifi}/password/pay/login/get`, proof)).data)).toBe('0')
  expect((await owner.get(`${cards}/card/list`)).data).toEqual([])
})
