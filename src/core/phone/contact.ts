import { openUrlProvider } from '#core/device/capabilities.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { normalizePhone } from './phone.ts';

/** How the staff can contact somebody from this device. */
export type ContactApp = 'call' | 'sms' | 'whatsapp';

const nothingTookIt = text(
  "Aucune application de cet appareil ne s'est ouverte.",
  'No app on this device opened.',
  'لم يُفتح أي تطبيق على هذا الجهاز.',
);

export const noMobile = text(
  "Numéro invalide : ce client n'a pas de mobile valide.",
  'Invalid number: this customer has no valid mobile.',
  'رقم غير صالح: ليس لهذا الزبون رقم هاتف محمول صالح.',
);

/**
 * Opens a call, a text message or a chat with the text filled in. False if no program opened; the snack bar then says so.
 *
 *     await contact(container, 'whatsapp', customer.phone, 'Bonjour, …')
 */
export async function contact(
  container: Pick<Container, 'read' | 'set'>,
  app: ContactApp,
  phone: string,
  words?: string,
): Promise<boolean> {
  return openProgram(container, contactLink(app, phone, words));
}

async function openProgram(container: Pick<Container, 'read' | 'set'>, address: string): Promise<boolean> {
  const isTaken = await container.read(openUrlProvider)(address);
  if (!isTaken) showSnack(container, container.read(screenTextProvider)(nothingTookIt));
  return isTaken;
}

/** The link contains only the number and the text. */
export function contactLink(app: ContactApp, phone: string, words = ''): string {
  const number = normalizePhone(phone);
  // Half of a surrogate pair cannot be encoded in an address.
  const written = encodeURIComponent(words.replace(/\p{Surrogate}/gu, ''));
  switch (app) {
    case 'call':
      return `tel:${number}`;
    case 'sms':
      return `sms:${number}${written && `?body=${written}`}`;
    case 'whatsapp':
      return `https://wa.me/${number.replaceAll('+', '')}${written && `?text=${written}`}`;
  }
}

export function callPhone(container: Container, phone: string): void {
  void contact(container, 'call', phone);
}

export function openSms(container: Container, phone: string): void {
  void contact(container, 'sms', phone);
}

export function openWhatsApp(container: Container, phone: string): void {
  void contact(container, 'whatsapp', phone);
}

export function openEmail(container: Container, email: string): void {
  void openProgram(container, `mailto:${encodeURIComponent(email)}`);
}
