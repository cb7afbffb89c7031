import {
  mdiEmailOutline,
  mdiMessageTextOutline,
  mdiPhoneOutline,
  mdiStorefrontOutline,
  mdiWhatsapp,
} from '@mdi/js';
import type { ContactChannel } from '#core/codes/contacts.ts';

/** The icon of each way to contact a customer. */
export const contactIcons: Readonly<Record<ContactChannel, string>> = {
  call: mdiPhoneOutline,
  sms: mdiMessageTextOutline,
  whatsapp: mdiWhatsapp,
  visit: mdiStorefrontOutline,
  email: mdiEmailOutline,
};
