/*
 * Holds the wording used only around the ticket list, each entry in French, English and Arabic, in
 * that order.
 */
import { text } from '#core/l10n/text.ts';

export const noTickets = text("Aucun ticket pour l'instant.", 'No tickets yet.', 'لا توجد تذاكر حاليًا.');
/**
 * SupportScreen fills {count} with the formatted value of mostTickets, so the placeholder has to
 * survive in all three languages.
 */
export const latestOnly = text(
  'Les {count} derniers tickets sont affichés.',
  'The latest {count} tickets are shown.',
  'تُعرض آخر {count} تذكرة.',
);
export const reachUs = text('Nous joindre directement', 'Reach us directly', 'تواصل معنا مباشرة');
export const whatsapp = text('WhatsApp', 'WhatsApp', 'WhatsApp');
export const email = text('E-mail', 'Email', 'البريد الإلكتروني');
export const hours = text('Horaires', 'Hours', 'أوقات العمل');
/**
 * The column that uses this sets hideTitle, as the badge alone fills its narrow cell.
 */
export const unreadAnswers = text('Réponses non lues', 'Unread answers', 'ردود غير مقروءة');
