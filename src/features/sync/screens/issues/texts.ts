/*
 * Holds the wording of the sync issues screen, each text in French, English and Arabic, in that
 * order. Words in braces, such as {time}, are placeholders that the caller fills by name when it
 * translates the text, so a name must be the same in all three languages and in the call. Groups
 * such as badges and actions are picked by key. A lookup in fileRefusals can find nothing, so its
 * caller needs another text to fall back on.
 */
import { type Text, text } from '#core/l10n/text.ts';

export const syncIssues = text('Problèmes de synchronisation', 'Sync issues', 'مشاكل المزامنة');
/**
 * Claims more than noIssues: it also says that nothing is left to send.
 */
export const allSynced = text('Tout est synchronisé ✓', 'Everything is synced ✓', 'تمت مزامنة كل شيء ✓');
/** Something may still be on its way. */
export const noIssues = text('Rien à régler ici.', 'Nothing to settle here.', 'لا شيء يحتاج إلى حل هنا.');
export const couldNotLoad = text(
  'Impossible de charger les problèmes de synchronisation.',
  'Could not load the sync issues.',
  'تعذر تحميل مشاكل المزامنة.',
);
export const open = text('Voir', 'Open', 'عرض');

/**
 * The first three keys are states of an operation on its way to the server. The last is about the
 * opposite direction: a record that arrived from the server and could not be stored.
 */
export const badges = {
  conflict: text('Conflit', 'Conflict', 'تعارض'),
  blocked: text('Non envoyé', 'Not sent', 'لم يُرسَل'),
  rejected: text('Refusé', 'Refused', 'مرفوض'),
  unsaved: text('Non enregistré ici', 'Not saved here', 'لم يُحفظ هنا'),
};

/**
 * Fits an operation in the state 'blocked': the server has not refused this item itself, but
 * another one that must exist first, as with a payment that waits for a refused customer.
 */
export const parentRefused = text(
  "Non envoyé : l'élément dont il dépend a été refusé.",
  'Not sent: the item it depends on was refused.',
  'لم يُرسَل: العنصر الذي يعتمد عليه مرفوض.',
);
/** The highest discount is not known here: it is that of the author's role. */
export const discountTooHigh = text(
  'Cette remise dépasse celle que son auteur peut accorder.',
  'This discount is higher than its author may give.',
  'يتجاوز هذا الخصم ما يحق لصاحبه منحه.',
);
/** Two members have recorded that a used device went back to its seller. */
export const sellerPaidTwice = text(
  "Un collègue a déjà enregistré ce retour. Si le vendeur vous a aussi rendu {amount}, réessayez : l'argent sera compté en plus.",
  'A colleague has already recorded this return. If the seller gave you {amount} as well, retry: the money is then counted too.',
  'سجّل زميل هذا الإرجاع من قبل. إذا ردّ لك البائع {amount} أيضًا، فأعد المحاولة: سيُحسب هذا المبلغ إضافةً إلى الأول.',
);
/**
 * Names no cause, so it stays true whatever the server answered.
 */
export const notApplied = text(
  "Le serveur n'a pas pu appliquer cette modification.",
  'The server could not apply this change.',
  'تعذّر على الخادم تطبيق هذا التعديل.',
);
/** Shown if only a right was missing. */
export const othersMay = text(
  "Quelqu'un qui en a le droit peut se connecter sur cet appareil et réessayer.",
  'Somebody who is allowed to can sign in on this device and retry.',
  'يمكن لمن لديه الصلاحية تسجيل الدخول على هذا الجهاز وإعادة المحاولة.',
);
/**
 * The number stands after a colon, so one wording fits every count. Arabic has more plural forms
 * than singular and plural.
 */
export const waiting = text(
  'Éléments en attente : {count}',
  'Waiting items: {count}',
  'عناصر في الانتظار: {count}',
);

/** Why the server keeps refusing a file, by the code of its answer. */
export const fileRefusals: Readonly<Record<string, Text | undefined>> = {
  attachment_too_large: text(
    'Ce fichier est trop volumineux pour le serveur.',
    'This file is too large for the server.',
    'هذا الملف أكبر مما يقبله الخادم.',
  ),
  attachment_unsupported_type: text(
    "Le serveur n'accepte pas ce type de fichier.",
    'The server does not accept this type of file.',
    'لا يقبل الخادم هذا النوع من الملفات.',
  ),
  file_missing: text(
    "Ce fichier n'est plus lisible sur cet appareil.",
    'This file can no longer be read on this device.',
    'لم يعد من الممكن قراءة هذا الملف على هذا الجهاز.',
  ),
};
/**
 * Gives no reason, so it also fits a code that has no entry in fileRefusals.
 */
export const fileRefused = text(
  "Le serveur n'a pas accepté ce fichier.",
  'The server did not accept this file.',
  'لم يقبل الخادم هذا الملف.',
);
/**
 * The server did not take the file, so removing it here would remove the only copy. That is why
 * the text asks for a copy first.
 */
export const fileIsOnlyHere = text(
  'Il reste sur cet appareil seulement. Enregistrez une copie pour ne pas le perdre.',
  'It is on this device only. Save a copy so that it is not lost.',
  'هو موجود على هذا الجهاز فقط. احفظ نسخة منه حتى لا يضيع.',
);
export const saveCopy = text('Enregistrer une copie', 'Save a copy', 'حفظ نسخة');
/**
 * Only asks. The consequence is told by fileWillBeLost.
 */
export const deleteFileQuestion = text('Supprimer ce fichier ?', 'Delete this file?', 'حذف هذا الملف؟');
export const fileWillBeLost = text(
  "Il n'existe que sur cet appareil et ne pourra pas être récupéré.",
  'It exists on this device only and cannot be recovered.',
  'هو موجود على هذا الجهاز فقط ولا يمكن استرجاعه.',
);

export const onServer = text('Sur le serveur : {value}', 'On the server: {value}', 'على الخادم: {value}');

/** The steps of a repair, by the server's names. */
export const stepNames = {
  diagnosis: text('Diagnostic', 'Diagnosis', 'التشخيص'),
  decision: text('Réponse du client', "Customer's answer", 'رد الزبون'),
  requote: text('Nouveau prix', 'New price', 'السعر الجديد'),
  handover: text('Remise au client', 'Hand-over', 'تسليم للزبون'),
  reopen: text('Réouverture', 'Reopening', 'إعادة فتح'),
  cancel: text('Annulation de la réparation', 'Cancelled repair', 'إلغاء الإصلاح'),
};

/** The steps of a quote, by the server's names. */
export const quoteStepNames = {
  sent: text('Envoi', 'Sent', 'إرسال'),
  decision: stepNames.decision,
  extend: text('Prolongation', 'Extension', 'تمديد'),
  reopen: stepNames.reopen,
  cancel: text('Annulation du devis', 'Cancelled quote', 'إلغاء عرض السعر'),
};

/**
 * Promises no retry by the user: the next attempt depends on a change on the server, and the card
 * offers only to hide the record.
 */
export const notSavedHere = text(
  "Cette fiche reçue du serveur n'a pas pu être enregistrée sur cet appareil. Elle sera réessayée à sa prochaine modification sur le serveur.",
  'This record from the server could not be saved on this device. It will be tried again when it next changes on the server.',
  'تعذّر حفظ هذا السجل المستلَم من الخادم على هذا الجهاز. ستُعاد المحاولة عند تعديله التالي على الخادم.',
);
/**
 * UnsavedRecordCard fills {time} with the formatted `lastSeenAt` of the record.
 */
export const lastAttempt = text('Dernier essai : {time}', 'Last attempt: {time}', 'آخر محاولة: {time}');

/**
 * `discard` is also the label of the confirming button in useSettle, even if the action being
 * confirmed is another one that loses a new item.
 */
export const actions = {
  keepServer: text('Garder la version du serveur', 'Keep the server version', 'الاحتفاظ بنسخة الخادم'),
  retry: text('Réessayer', 'Retry', 'إعادة المحاولة'),
  discard: text('Abandonner', 'Discard', 'التخلي عن التعديل'),
};
/**
 * Asked by useSettle before a discard, and before any other action except a retry if a newly
 * created item was rejected.
 */
export const discardQuestion = text(
  'Abandonner cette modification ?',
  'Discard this change?',
  'التخلي عن هذا التعديل؟',
);
/**
 * The message under discardQuestion. The server has refused the change, so this device holds what
 * would be lost.
 */
export const discardIsFinal = text(
  'La modification faite sur cet appareil sera perdue. Elle ne pourra pas être récupérée.',
  'The change made on this device will be lost. It cannot be recovered.',
  'سيضيع التعديل الذي أُجري على هذا الجهاز ولا يمكن استرجاعه.',
);
/**
 * Shown when the resolver returns true.
 */
export const settled = text('Problème réglé', 'Issue settled', 'تمت معالجة المشكلة');
/**
 * Shown when the resolver returns false. The attempt itself was completed, so this is a result and
 * not a failure like actionFailed.
 */
export const refusedAgain = text(
  'La modification a encore été refusée.',
  'The change was refused again.',
  'رُفض التعديل مرة أخرى.',
);
/**
 * Handed to `unanswered` in useSettle, which handles a rejected call of the resolver.
 */
export const needsConnection = text(
  'Connexion nécessaire pour cette action. Réessayez une fois en ligne.',
  'This action needs a connection. Try again once online.',
  'هذا الإجراء يحتاج إلى الإنترنت. أعد المحاولة عند الاتصال بالإنترنت.',
);
/**
 * The general message that useSettle gives to useAction for a failed action.
 */
export const actionFailed = text(
  "L'action a échoué. Réessayez.",
  'The action failed. Try again.',
  'فشل الإجراء. أعد المحاولة.',
);
