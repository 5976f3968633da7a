import { Capacitor, registerPlugin } from '@capacitor/core'
import { openSheet } from './sheet'

export interface Contact {
  name: string
  /** As the shopper has written it, with blanks and dashes. */
  phone: string
}

/** The native half comes with the package @capacitor-community/contacts. */
const Contacts = registerPlugin<{
  pickContact(wanted: { projection: { name: true; phones: true } }): Promise<{
    contact: { name?: { display: string | null }; phones?: { number: string | null }[] }
  }>
}>('Contacts')

const samples: Contact[] = [
  { name: '林小满', phone: '138 0013 8000' },
  { name: '陈知远', phone: '+86 139-1234-5678' },
  { name: '妈妈', phone: '13700001111' },
]

/** Resolves with nothing when the shopper picks nobody. A browser has a contacts book of three samples. */
export async function pickContact(): Promise<Contact | undefined> {
  if (Capacitor.isNativePlatform()) {
    const { contact } = await Contacts.pickContact({ projection: { name: true, phones: true } })
    return { name: contact.name?.display ?? '', phone: contact.phones?.[0]?.number ?? '' }
  }
  const label = ({ name, phone }: Contact) => `${name}  ${phone}`
  const answer = await openSheet({ title: '通讯录', choices: samples.map(label) })
  return samples.find((contact) => label(contact) === answer)
}
