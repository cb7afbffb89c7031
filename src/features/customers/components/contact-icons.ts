/*
 * Gives each contact channel its icon; the Record type turns a channel without one into a type
 * error.
 */
import {
  mdiEmailOutline,
  mdiMessageTextOutline,
  mdiPhoneOutline,
  mdiStorefrontOutline,
  mdiWhatsapp,
} from '@mdi/js';
import type { ContactChannel } from '#core/codes/contacts.ts';

export const contactIcons: Readonly<Record<ContactChannel, string>> = {
  call: mdiPhoneOutline,
  sms: mdiMessageTextOutline,
  whatsapp: mdiWhatsapp,
  visit: mdiStorefrontOutline,
  email: mdiEmailOutline,
};
