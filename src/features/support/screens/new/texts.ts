/*
 * Holds the wording used only by the form for a new ticket, in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

export const yourMessage = text('Votre message', 'Your message', 'رسالتك');
export const ticketSent = text(
  'Ticket envoyé : le support vous répondra ici.',
  'Ticket sent: support will answer here.',
  'تم إرسال التذكرة: سيجيبك الدعم هنا.',
);
