import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/** How far support is with what a shop wrote. */
export const ticketStatuses = codes({
  open: text('Envoyé', 'Sent', 'مُرسلة'),
  /** Support has answered. */
  waiting_tenant: text('Réponse reçue', 'Answered', 'تم الرد'),
  /** The shop has written again. */
  waiting_platform: text('En cours', 'In progress', 'قيد المعالجة'),
  resolved: text('Résolu', 'Resolved', 'محلولة'),
  closed: text('Fermé', 'Closed', 'مغلقة'),
});

/** What a shop writes about. */
export const ticketCategories = codes(
  {
    how_to: text('Comment faire ?', 'How do I…?', 'كيف أفعل؟'),
    bug: text('Problème / bug', 'Problem / bug', 'مشكلة / خلل'),
    sync: text('Synchronisation', 'Sync', 'المزامنة'),
    printing: text('Impression', 'Printing', 'الطباعة'),
    billing: text('Facturation / abonnement', 'Billing / subscription', 'الفوترة / الاشتراك'),
    feature_request: text('Suggestion', 'Suggestion', 'اقتراح'),
    other: text('Autre', 'Other', 'أخرى'),
  },
  'other',
);

export type TicketCategory = CodeOf<typeof ticketCategories>;
