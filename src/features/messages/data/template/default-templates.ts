/*
 * Holds the built-in wording of the automatic messages in French, English and Arabic, and picks
 * one by event, language and channel. Names in braces and parts in double brackets are still in
 * the returned text, for `renderTemplate` to fill in or leave out.
 */
import type { MessageEvent } from '#core/codes/contacts.ts';
import { type Language, type Text, text } from '#core/l10n/text.ts';
import type { MessageChannel } from '../message-settings.ts';

/**
 * The key type leaves out `custom` alone, so a new event does not compile until it has a text
 * here. Optional details such as `{tracking_link}` stand in double brackets with the words around
 * them, so that the sentence still reads well without them. A tick needs a space before it,
 * because the SMS version replaces the two together: 'prêt ✅ Reste' becomes 'prêt. Reste'.
 */
const templates: Readonly<Record<Exclude<MessageEvent, 'custom'>, Text>> = {
  case_received: text(
    'Bonjour {customer}, votre {device} est bien déposé chez {shop}. Réf {ref}.[[ Suivi : {tracking_link}]]',
    'Hello {customer}, your {device} has been received at {shop}. Ref {ref}.[[ Track it: {tracking_link}]]',
    'مرحبا {customer}، تم استلام {device} الخاص بك لدى {shop}. المرجع {ref}.[[ للمتابعة: {tracking_link}]]',
  ),
  quote_ready: text(
    'Bonjour {customer}, le diagnostic de votre {device} est prêt : {amount}. Merci de nous confirmer. {shop}',
    'Hello {customer}, the diagnosis of your {device} is ready: {amount}. Please confirm. {shop}',
    'مرحبا {customer}، تم فحص {device} الخاص بك. السعر: {amount}. يرجى تأكيد موافقتك. {shop}',
  ),
  ready_for_pickup: text(
    'Bonjour {customer}, votre {device} est prêt ✅ Reste à payer : {balance}. {shop}[[ – {shop_phone}]]',
    'Hello {customer}, your {device} is ready ✅ Balance due: {balance}. {shop}[[ – {shop_phone}]]',
    'مرحبا {customer}، {device} الخاص بك جاهز ✅ المبلغ المتبقي: {balance}. {shop}[[ – {shop_phone}]]',
  ),
  uncollected_reminder: text(
    'Bonjour {customer}, votre appareil vous attend[[ depuis {days} jours]] chez {shop}.',
    'Hello {customer}, your device has been waiting for you at {shop}[[ for {days} days]].',
    'مرحبا {customer}، جهازك في انتظارك لدى {shop}.[[ عدد أيام الانتظار: {days}.]]',
  ),
  payment_received: text(
    'Paiement de {amount} reçu pour {ref}. Merci !',
    'Payment of {amount} received for {ref}. Thank you!',
    'تم استلام دفعة بقيمة {amount} للمرجع {ref}. شكرًا لكم!',
  ),
  waiting_parts: text(
    "Bonjour {customer}, la réparation de votre {device} est en attente d'une pièce. Nous vous prévenons dès qu'elle arrive. {shop}",
    'Hello {customer}, the repair of your {device} is waiting for a part. We will let you know as soon as it arrives. {shop}',
    'مرحبا {customer}، إصلاح {device} الخاص بك في انتظار وصول قطعة غيار. سنخبرك فور وصولها. {shop}',
  ),
  not_repairable: text(
    'Bonjour {customer}, après examen, votre {device} ne peut malheureusement pas être réparé. Vous pouvez le récupérer chez {shop}.[[ Tél : {shop_phone}]]',
    'Hello {customer}, after inspection, your {device} unfortunately cannot be repaired. You can collect it at {shop}.[[ Phone: {shop_phone}]]',
    'مرحبا {customer}، بعد الفحص، للأسف لا يمكن إصلاح {device} الخاص بك. يمكنك استلامه من {shop}.[[ للاتصال: {shop_phone}]]',
  ),
};

/** The reminder for a customer who has left several repairs. It names them all. */
const severalForgotten = text(
  'Bonjour {customer}, votre {device} vous attend depuis {days} jours chez {shop}.',
  'Hello {customer}, your {device} has been waiting for you at {shop} for {days} days.',
  'مرحبا {customer}، {device} الخاص بك في انتظارك لدى {shop}. عدد أيام الانتظار: {days}.',
);

/** The template for shops that have not written their own. A free message is empty. */
export function defaultTemplate(
  event: MessageEvent,
  language: Language,
  channel: MessageChannel,
  { isAboutSeveral = false } = {},
): string {
  // Has to come before the lookup, since `templates` has no entry for `custom`.
  if (event === 'custom') return '';
  // The flag only changes reminders; with another event it has no effect. The text for several
  // repairs has `{days}` outside of brackets, so it needs that value: without it, 'depuis {days}
  // jours' would become 'depuis jours'.
  const isSeveral = isAboutSeveral && event === 'uncollected_reminder';
  const template = (isSeveral ? severalForgotten : templates[event])[language];
  // The tick would double the price of an SMS.
  return channel === 'sms' ? template.replaceAll(' ✅', '.') : template;
}
