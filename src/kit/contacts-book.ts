import { registerPlugin } from '@capacitor/core'

interface Permission {
  contacts: string
}

/** The native half comes with the package @capacitor-community/contacts. */
export const ContactsBook = registerPlugin<{
  checkPermissions(): Promise<Permission>
  requestPermissions(): Promise<Permission>
  /** Says nothing when the shopper picks nobody. */
  pickContact(wanted: { projection: { name: true; phones: true } }): Promise<{
    contact: { name?: { display: string | null }; phones?: { number: string | null }[] }
  }>
}>('Contacts')
