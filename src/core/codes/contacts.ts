/*
 * Holds the codes for how a customer was contacted, how that went, and what a message is about,
 * with their texts in French, English and Arabic, in that order. The types are derived from the
 * lists, so a new entry widens its type by itself. The list of outcomes that count as reached is
 * kept by hand beside them.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

export const contactChannels = codes(
  {
    call: text('Appel', 'Call', 'مكالمة'),
    sms: text('SMS', 'SMS', 'رسالة SMS'),
    whatsapp: text('WhatsApp', 'WhatsApp', 'WhatsApp'),
    visit: text('Visite', 'Visit', 'زيارة'),
    email: text('E-mail', 'Email', 'بريد إلكتروني'),
  },
  'call',
);

export type ContactChannel = CodeOf<typeof contactChannels>;

/**
 * A new outcome does not count as reached until it is also added to `reachedOutcomes`. `call_back`
 * is not in that list, though `refused` is: a refusal is still an answer.
 */
export const contactOutcomes = codes(
  {
    reached: text('Joint', 'Reached', 'تم الوصول إليه'),
    no_answer: text('Pas de réponse', 'No answer', 'لا يجيب'),
    voicemail: text('Messagerie', 'Voicemail', 'البريد الصوتي'),
    call_back: text('Rappeler plus tard', 'Call back later', 'معاودة الاتصال لاحقًا'),
    wrong_number: text('Numéro erroné', 'Wrong number', 'رقم خاطئ'),
    agreed: text("D'accord", 'Agreed', 'موافق'),
    refused: text('Refus', 'Refused', 'رفض'),
  },
  'reached',
);

export type ContactOutcome = CodeOf<typeof contactOutcomes>;

/** The outcomes of contacts in which somebody spoke to the customer. */
export const reachedOutcomes: readonly ContactOutcome[] = ['reached', 'agreed', 'refused'];

/** What a message to a customer is about. */
export const messageEvents = codes({
  case_received: text('Appareil déposé', 'Device received', 'استلام الجهاز'),
  quote_ready: text('Devis prêt', 'Quote ready', 'عرض السعر جاهز'),
  ready_for_pickup: text('Prêt à récupérer', 'Ready for pickup', 'جاهز للاستلام'),
  uncollected_reminder: text(
    'Rappel : appareil non récupéré',
    'Reminder: device not collected',
    'تذكير: جهاز لم يُستلم',
  ),
  payment_received: text('Paiement reçu', 'Payment received', 'تم استلام الدفعة'),
  waiting_parts: text('En attente de pièce', 'Waiting for parts', 'في انتظار قطعة الغيار'),
  not_repairable: text('Non réparable', 'Not repairable', 'غير قابل للإصلاح'),
  custom: text('Message libre', 'Free message', 'رسالة حرة'),
});

/**
 * The browser has a global type of the same name. A module that forgets to import this one may
 * silently get the DOM's event instead.
 */
export type MessageEvent = CodeOf<typeof messageEvents>;
