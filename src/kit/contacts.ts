import { Capacitor } from '@capacitor/core'
import { resultUnlessClosed } from './result-unless-closed'
import { ContactsBook } from './contacts-book'
import { ensurePermission } from './permissions'
import { openSheet } from './sheet'

interface Contact {
  name: string
  /** Phone number as the shopper saved it, with spaces and dashes. */
  phone: string
}

const demoContacts: Contact[] = [
  { name: '林小满', phone: '138 0013 8000' },
  { name: '陈知远', phone: '+86 139-1234-5678' },
  { name: '妈妈', phone: '13700001111' },
]

/**
 * Lets the shopper pick a contact, and resolves with `undefined` if they pick none. Browsers show three sample
 * contacts.
 */
export async function pickContact(): Promise<Contact | undefined> {
  if (Capacitor.isNativePlatform()) {
    if (!(await ensurePermission('contacts', '请在手机的设置中允许 Lumeno 读取通讯录，以便选取联系人'))) return
    const picked = await resultUnlessClosed(ContactsBook.pickContact({ projection: { name: true, phones: true } }))
    return picked && { name: picked.contact.name?.display ?? '', phone: picked.contact.phones?.[0]?.number ?? '' }
  }
  const labelOf = ({ name, phone }: Contact) => `${name}  ${phone}`
  const choice = await openSheet({ title: '通讯录', choices: demoContacts.map(labelOf) })
  return demoContacts.find((contact) => labelOf(contact) === choice)
}
