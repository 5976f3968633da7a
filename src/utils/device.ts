import { setClipboard } from '@/kit/clipboard'
import { pickContact } from '@/kit/contacts'
import { hasPermission, type PermissionKind } from '@/kit/permissions'
import { logInWithProvider, type Provider, type ProviderLogin } from '@/kit/provider-login'

export { scanCode as scan } from '@/kit/scan'
export { setClipboard as setClipboardData }

const permissions: Record<number, PermissionKind> = {
  1: 'location',
  2: 'camera',
  3: 'microphone',
  5: 'album',
  6: 'notifications',
}

/** Whether the app has a permission. `kind` is its number in `permissions`. Doesn't ask the shopper for it. */
export async function getAppSet(kind: 2): Promise<{ cameraAuthorized: 'authorized' | 'denied' }>
export async function getAppSet(kind: number): Promise<boolean>
export async function getAppSet(kind: number) {
  const isGranted = await hasPermission(permissions[kind])
  return kind === 2 ? { cameraAuthorized: isGranted ? 'authorized' : 'denied' } : isGranted
}

/** Lets the shopper pick a contact, and passes it to `use`. Doesn't call `use` if they pick none. */
export async function getContact(use: (name: string, phone: string) => void): Promise<void> {
  const contact = await pickContact().catch((error) => console.error('getContact', error))
  if (contact) use(contact.name, contact.phone)
}

/** Logs in with an outside account, such as that of WeChat, and returns `[error, result]`. */
export async function providerLogin(
  provider: Provider,
): Promise<[error: unknown, result?: undefined] | [error: null, result: ProviderLogin]> {
  try {
    return [null, await logInWithProvider(provider)]
  } catch (error) {
    return [error]
  }
}
export { providerLogin as login }
