/*
 * Gives typed access to the native plugin registered under "Contacts".
 */
import type { ContactsPlugin } from '@capacitor-community/contacts'
import { registerPlugin } from '@capacitor/core'

export const ContactsBook = registerPlugin<ContactsPlugin>('Contacts')
