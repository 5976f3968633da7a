/*
 * Tests what protects a member's password: the puzzle after three wrong tries, the block after
 * ten, the logout of other devices after a change, and the reset by e-mail. Requests go through
 * shopper clients, while puzzle solutions, verification codes and the clock are taken from the
 * sandbox itself. `logIn` returns only the response code, in which `0` is success, `1` a refused
 * login and `010149` a missing or invalid puzzle proof.
 */
import { describe, expect, it } from 'vitest'
import { bindEmail, verificationCodeFor, encrypted, newShopper, proveIdentityBySms } from '../testing'
import { addPuzzle, demoLogin, hour, moveClock, puzzles, checkPuzzleSolution } from '../world'

const member = '/membra-web/frontapi/member'
const verifi = '/membra-web/frontapi/verifi'
const captchas = '/membra-web/frontapi/captchas'
const guest = newShopper()

/**
 * Looks up the right position in the sandbox's own puzzle data, since a test can't see the
 * picture. `deviation` moves the piece away from it: the tests expect 3 to be accepted and 20 to
 * be refused.
 */
async function slidePuzzlePiece(deviation = 0) {
  const { puzzleId } = (await guest.get(`${captchas}/puzzle/get`)).data
  const { left } = puzzles.find(({ id }) => id === puzzleId)!
  return guest.post(`${captchas}/puzzle/check`, { puzzleId, offset: left + deviation })
}

describe('passwords', () => {
  // Sends the mobile number as plain text, whereas the login itself needs it encrypted.
  const needsPuzzle = async () =>
    (await guest.post('/membra-web/api/user/init.do', { mobile: demoLogin.mobile })).data.needImgCaptcha
  const logIn = async (password: string, captchaVerification?: string) => {
    const fields = {
      mobile: await encrypted(demoLogin.mobile),
      password: await encrypted(password),
      captchaVerification,
    }
    return (await guest.post('/membra-web/frontapi/login/password/update', fields)).code
  }

  it('need a newly solved puzzle for each try after three wrong ones', async () => {
    expect(await needsPuzzle()).toBe(false)
    for (const _ of [1, 2, 3]) expect(await logIn('wrong')).toBe('1')
    expect(await needsPuzzle()).toBe(true)
    // Even the right password fails without a proof, and the code shows that the puzzle is the
    // reason.
    expect(await logIn(demoLogin.password)).toBe('010149')
    expect(await logIn(demoLogin.password, 'made-up')).toBe('010149')

    expect((await slidePuzzlePiece(20)).code).not.toBe('0')
    const proof = (await slidePuzzlePiece(3)).data.captchaVerification
    // The wrong password uses up the proof, so the next line fails with the same proof although
    // its password is right.
    expect(await logIn('wrong', proof)).toBe('1')
    expect(await logIn(demoLogin.password, proof)).toBe('010149')
    expect(await logIn(demoLogin.password, (await slidePuzzlePiece()).data.captchaVerification)).toBe('0')
    // A successful login clears the wrong tries, so no puzzle is needed any more.
    expect(await needsPuzzle()).toBe(false)
  })

  it('are refused for some time after ten wrong tries, even the right one', async () => {
    for (let wrong = 0; wrong < 10; wrong++) {
      // From the fourth round on, a try without a fresh proof would stop at the puzzle and not
      // count as a wrong password.
      const { id, left } = addPuzzle()
      await logIn('wrong', checkPuzzleSolution(id, left))
    }
    // No proof is sent, yet the code is `1` and not `010149`, so the block is checked before the
    // puzzle.
    expect(await logIn(demoLogin.password)).toBe('1')
    moveClock(2 * hour)
    expect(await logIn(demoLogin.password)).toBe('0')
  })

  it('log out all other phones when they are changed, and the old one no longer works', async () => {
    const [phone, tablet] = [newShopper(), newShopper()]
    await phone.logIn()
    await tablet.logIn()
    const password = await encrypted('Lumeno456')
    const identification = await proveIdentityBySms(phone, demoLogin.mobile, 1)
    await phone.post(`${member}/password/update`, { password, confirmPassword: password, identification })
    const info = '/crm-web/frontapi/member/info/get'
    // The device that made the change stays logged in, while the other one loses its session.
    expect([(await phone.get(info)).code, (await tablet.get(info)).statusCode]).toEqual(['0', 401])
    expect([await logIn(demoLogin.password), await logIn('Lumeno456')]).toEqual(['1', '0'])
  })

  it('can be reset by a code to the e-mail address, which guests see only masked', async () => {
    const mobileField = async () => ({ mobile: await encrypted(demoLogin.mobile) })
    const owner = newShopper()
    await owner.logIn()
    await bindEmail(owner, demoLogin.mobile, 'xiaoman@lumeno.cn')
    // Searches the whole answer as text, so the number or address would be noticed in any field.
    const ways = JSON.stringify((await guest.get(`${verifi}/way/logout/list`, await mobileField())).data)
    const { email } = (await guest.get('/crm-web/frontapi/member/info/email/logout/get', await mobileField())).data
    expect([ways.includes(demoLogin.mobile), ways.includes('xiaoman'), email]).toEqual([
      false,
      false,
      'xi***@lumeno.cn',
    ])

    // The guest knows only the masked address and sends that back. The service has to find the
    // full one by the mobile number.
    await guest.post(`${captchas}/email/logout/add`, {
      ...(await mobileField()),
      email: await encrypted(email),
      scene: 2,
    })
    // The code is looked up under the full address, which proves that it went there and not to the
    // masked one.
    const check = { ...(await mobileField()), captchas: verificationCodeFor('xiaoman@lumeno.cn'), scene: 2 }
    const identification = (await guest.post(`${verifi}/email/logout/get`, check)).data
    const fields = { password: await encrypted('new-one-1'), confirmPassword: await encrypted('new-one-1') }
    const reset = { ...fields, ...(await mobileField()), identification }
    expect((await guest.post(`${member}/password/logout/update`, reset)).code).toBe('0')
    expect(await logIn('new-one-1')).toBe('0')
  })
})
