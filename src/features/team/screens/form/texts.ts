/*
 * Holds the words of the invitation and edit dialogs, each in French, English and Arabic, in this
 * order. `channels` and `sentBy` are looked up by the invitation's channel, so their keys have to
 * match `InviteChannel`.
 */
import { text } from '#core/l10n/text.ts';

export const editMember = text('Modifier le membre', 'Edit member', 'تعديل العضو');
export const sendInvitation = text("Envoyer l'invitation", 'Send invitation', 'إرسال الدعوة');
export const phoneHelp = text(
  "Un lien d'invitation sera envoyé à ce numéro.",
  'An invitation link is sent to this number.',
  'سيُرسل رابط الدعوة إلى هذا الرقم.',
);
export const sendVia = text('Envoyer par', 'Send via', 'الإرسال عبر');
export const channels = {
  sms: text('SMS', 'SMS', 'رسالة نصية'),
  whatsapp: text('WhatsApp', 'WhatsApp', 'WhatsApp'),
};
/**
 * Used by both dialogs, so it must fit a new member as well as an edited one.
 */
export const notSaved = text(
  "Impossible d'enregistrer le membre.",
  'Could not save the member.',
  'تعذّر حفظ العضو.',
);

// After the invitation was created.
export const invitationReady = text('Invitation prête', 'Invitation ready', 'الدعوة جاهزة');
export const done = text('Terminé', 'Done', 'تم');
/**
 * `{name}` is replaced by the member's name and has to be written the same in all languages. For
 * SMS the message is already sent, while for WhatsApp the viewer still has to share the link.
 */
export const sentBy = {
  sms: text(
    'Un SMS avec le lien a été envoyé à {name}.',
    'An SMS with the link was sent to {name}.',
    'أُرسلت رسالة نصية بالرابط إلى {name}.',
  ),
  whatsapp: text(
    'Partagez le lien avec {name} (valable 7 jours).',
    'Share the link with {name} (valid for 7 days).',
    'شارك الرابط مع {name} (صالح 7 أيام).',
  ),
};
export const sendWithWhatsapp = text('Envoyer par WhatsApp', 'Send with WhatsApp', 'إرسال عبر WhatsApp');
export const whatsappFailed = text(
  "Impossible d'ouvrir WhatsApp. Copiez le lien.",
  'Could not open WhatsApp. Copy the link instead.',
  'تعذر فتح واتساب. انسخ الرابط.',
);
export const copyLink = text('Copier le lien', 'Copy link', 'نسخ الرابط');
export const linkCopied = text('Lien copié', 'Link copied', 'تم نسخ الرابط');
