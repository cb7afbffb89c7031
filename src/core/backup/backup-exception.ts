/*
 * Pairs each reason for refusing a backup with a technical message for developers and a translated
 * text for the user. Callers throw a code with an optional cause; the code selects the text and
 * stays readable on the error, so other code can tell the reasons apart without comparing words.
 */
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';

/** Why a backup cannot be restored here, as people are told. */
const backupErrorMessage = {
  corrupt: text(
    "Ce fichier n'est pas une sauvegarde Tolvanix valide ou il est endommagé.",
    'This file is not a valid Tolvanix backup, or it is damaged.',
    'هذا الملف ليس نسخة احتياطية صالحة من Tolvanix أو أنه تالف.',
  ),
  wrongPassword: text('Mot de passe incorrect.', 'Wrong password.', 'كلمة المرور غير صحيحة.'),
  newerSchema: text(
    "Cette sauvegarde vient d'une version plus récente de l'application. Mettez l'application à jour.",
    'This backup comes from a newer version of the app. Update the app.',
    'هذه النسخة الاحتياطية من إصدار أحدث من التطبيق. حدّث التطبيق.',
  ),
  otherTenant: text(
    'Cette sauvegarde appartient à un autre atelier.',
    'This backup belongs to another shop.',
    'هذه النسخة الاحتياطية تخص ورشة أخرى.',
  ),
  notEmpty: text(
    'Cet appareil contient déjà des données. La restauration se fait sur un appareil fraîchement activé.',
    'This device already holds data. Restore on a freshly activated device.',
    'يحتوي هذا الجهاز على بيانات بالفعل. تتم الاستعادة على جهاز مفعّل حديثًا.',
  ),
} as const;

/**
 * Taken from the table's keys, so a new reason cannot be thrown until its texts exist.
 */
export type BackupErrorCode = keyof typeof backupErrorMessage;

/** The backup was refused, and nothing on this device has changed. The error has its own words for the user. */
export class BackupException extends ExplainedError {
  override name = 'BackupException';
  readonly code: BackupErrorCode;

  constructor(code: BackupErrorCode, cause = '') {
    // The cause goes only into the technical message. `trimEnd` removes the space left by an empty
    // one: `BackupException: wrongPassword`, but `BackupException: corrupt too short`.
    super(`BackupException: ${code} ${cause}`.trimEnd(), backupErrorMessage[code]);
    this.code = code;
  }
}
