/*
 * Runs permission requests against a simulated phone, and checks which questions reach the camera
 * plugin and when a refusal leads to the settings. `checkPermissions` gives the state before the
 * question, and `requestPermissions` the shopper's answer.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { showAppDialog } from './feedback'
import { ensurePermission, requestPermission } from './permissions'

/**
 * Vitest moves `vi.mock` calls above the imports, so the objects that their factories use have to
 * be created here.
 */
const { phone, Camera } = vi.hoisted(() => ({
  phone: { platform: 'android' },
  Camera: {
    checkPermissions: vi.fn(async () => ({ camera: 'prompt', photos: 'granted' })),
    requestPermissions: vi.fn(async (_options?: { permissions: string[] }) => ({
      camera: 'granted',
      photos: 'granted',
    })),
  },
}))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => phone.platform, isPluginAvailable: () => false },
  registerPlugin: () => ({}),
}))
vi.mock('@capacitor/camera', () => ({ Camera }))
vi.mock('./feedback', () => ({ showAppDialog: vi.fn(async () => false) }))

// Clears the recorded calls but keeps implementations, so the `mockResolvedValue` of the last test
// would also affect tests added after it.
beforeEach(() => void vi.clearAllMocks())

test.each([
  ['android', 'camera', [[{ permissions: ['camera'] }]]],
  ['android', 'album', []], // Android never responds to a request for photos alone
  ['ios', 'album', [[{ permissions: ['photos'] }]]],
] as const)('on %s, requests only the permission that is needed for the %s', async (platform, kind, questions) => {
  phone.platform = platform
  expect(await requestPermission(kind)).toBe('granted')
  expect(Camera.requestPermissions.mock.calls).toEqual(questions)
})

test('leads to the settings only if the permission had already been refused earlier', async () => {
  const refused = { camera: 'denied', photos: 'granted' }
  Camera.requestPermissions.mockResolvedValue(refused)
  // The check still says "prompt", so this refusal is the first one, and no dialog follows.
  expect(await ensurePermission('camera', '扫码')).toBe(false)
  expect(showAppDialog).not.toHaveBeenCalled()
  // Now the state is "denied" even before the question.
  Camera.checkPermissions.mockResolvedValueOnce(refused)
  expect(await ensurePermission('camera', '扫码')).toBe(false)
  expect(showAppDialog).toHaveBeenCalledWith(expect.objectContaining({ content: '扫码' }))
})
