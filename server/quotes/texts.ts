/*
 * Holds the wording of a quote's answer page and of the staff notices that follow, each text given
 * in French, English and Arabic in that order. The three versions of a text share the same
 * placeholders in braces, so one set of values fills whichever language is picked.
 */
import { text } from '#core/l10n/text.ts';

// On the page that the customer opens.
export const offered = text(
  "Devis {number} : {total}, valable jusqu'au {date}.",
  'Quote {number}: {total}, valid until {date}.',
  'عرض السعر {number}: {total}، صالح حتى {date}.',
);
/** Shown when the quote has changed before the customer answered. */
export const changedSince = text(
  "Le devis {number} a changé entre-temps : {total}, valable jusqu'au {date}. Merci de répondre à nouveau.",
  'Quote {number} has changed meanwhile: {total}, valid until {date}. Please answer again.',
  'تغيّر عرض السعر {number} في هذه الأثناء: {total}، صالح حتى {date}. يرجى الرد من جديد.',
);
export const accept = text('Accepter', 'Accept', 'قبول');
export const refuse = text('Refuser', 'Refuse', 'رفض');
export const thanks = text(
  'Merci, votre réponse est enregistrée.',
  'Thank you, your answer is recorded.',
  'شكرًا، تم تسجيل ردّك.',
);
/**
 * Has no placeholder, so it can be shown without giving away or loading anything of the quote.
 */
export const noLongerOpen = text(
  "Ce devis n'attend plus de réponse.",
  'This quote no longer waits for an answer.',
  'لم يعد عرض السعر هذا ينتظر ردًا.',
);

// Notifications to the staff.
export const accepted = text('Devis {number} accepté', 'Quote {number} accepted', 'قُبل عرض السعر {number}');
export const refused = text('Devis {number} refusé', 'Quote {number} refused', 'رُفض عرض السعر {number}');
/**
 * Says neither which quote nor which answer; `accepted` and `refused` carry those.
 */
export const answeredOnline = text(
  'Réponse donnée en ligne. {name}',
  'Answered online. {name}',
  'رُدّ عليه عبر الإنترنت. {name}',
);
