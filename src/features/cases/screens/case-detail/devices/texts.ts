/*
 * Holds the wording for the devices section and its unlock code dialogs, each entry in French,
 * English and Arabic, in that order. Single texts serve as labels and titles, while the two
 * grouped objects are looked up by key: one by the state of an unsent code, the other by the kind
 * of failure.
 */
import { text } from '#core/l10n/text.ts';

export const devices = text('Appareils & diagnostic', 'Devices & diagnosis', 'الأجهزة والتشخيص');
export const editDiagnosis = text('Modifier le diagnostic', 'Edit diagnosis', 'تعديل التشخيص');
export const noDevices = text(
  'Aucun appareil dans ce cycle.',
  'No items in this cycle.',
  'لا توجد أجهزة في هذه الدورة.',
);

export const noDiagnosis = text('Diagnostic non saisi', 'Diagnosis not entered', 'لم يُسجَّل التشخيص');

export const secretSaved = text(
  'Code de déverrouillage enregistré',
  'Unlock code saved',
  'رمز فتح القفل محفوظ',
);
/**
 * The keys are the states of an unsent code, which the secret line uses as an index. A further
 * state needs its text here.
 */
export const secretStates = {
  refused: text(
    'Code refusé par le serveur : à saisir de nouveau par un utilisateur autorisé',
    'Code refused by the server: to be typed again by an authorised user',
    'رفض الخادم الرمز: يجب أن يُدخله مستخدم مخوّل من جديد',
  ),
  waiting: text('Code en attente de synchronisation', 'Code waiting for sync', 'الرمز في انتظار المزامنة'),
};

export const retypeCode = text('Saisir le code de nouveau', 'Type the code again', 'إدخال الرمز من جديد');

export const typeCode = text(
  'Saisir le code de déverrouillage',
  'Enter the unlock code',
  'إدخال رمز فتح القفل',
);

export const unlockCode = text('Code de déverrouillage', 'Unlock code', 'رمز فتح القفل');
/**
 * `{count}` is filled in with the seconds left, so 30 gives "Hidden in 30 s". The placeholder has
 * to stay in all three languages.
 */
export const hiddenIn = text('Masqué dans {count} s', 'Hidden in {count} s', 'يُخفى بعد {count} ث');
/**
 * The whole object goes to `explained` when a code is requested; `other` is also the fallback text
 * for an error shown in the dialog.
 */
export const secretProblems = {
  offline: text(
    'Connexion requise : chaque consultation du code est enregistrée par le serveur.',
    'You need a connection: every view of the code is recorded by the server.',
    'يلزم الاتصال بالإنترنت: كل اطلاع على الرمز يُسجَّل في الخادم.',
  ),
  forbidden: text(
    "Vous n'avez plus le droit d'effectuer cette action.",
    'You are no longer allowed to do this.',
    'لم تعد لديك صلاحية تنفيذ هذا الإجراء.',
  ),
  other: text("Le code n'a pas pu être affiché.", 'The code could not be shown.', 'تعذّر عرض الرمز.'),
};
