import { setClipboard } from '@/kit/clipboard'
import { pickContact } from '@/kit/contacts'
import { getPermission, type PermissionKind } from '@/kit/permissions'
import { loginWith, type Provider, type ProviderLogin } from '@/kit/provider-login'

export { scanCode as scan } from '@/kit/scan'
export { setClipboard as setClipboardData }

const permissions: Record<number, PermissionKind> = {
  1: 'location',
  2: 'camera',
  3: 'microphone',
  5: 'album',
  6: 'notifications',
}

/** Whether the app holds a permission. It asks the shopper for nothing. */
export async function getAppSet(kind: 2): Promise<{ cameraAuthorized: 'authorized' | 'denied' }>
export async function getAppSet(kind: number): Promise<boolean>
export async function getAppSet(kind: number) {
  const isHeld = await getPermission(permissions[kind])
  return kind === 2 ? { cameraAuthorized: isHeld ? 'authorized' : 'denied' } : isHeld
}

/** Hands over whom the shopper picks in the contacts, if anybody. */
export async function getContact(use: (name: string, phone: string) => void): Promise<void> {
  const contact = await pickContact().catch((error) => console.error('getContact', error))
  if (contact) use(contact.name, contact.phone)
}

/** A login with another app, as [error, result]. */
export async function providerLogin(
  provider: Provider,
): Promise<[error: unknown, result?: undefined] | [error: null, result: ProviderLogin]> {
  try {
    return [null, await loginWith(provider)]
  } catch (error) {
    return [error]
  }
}
export { providerLogin as login }
