/*
 * Loads and saves the backup schedule of a shop, translating between the server's dotted keys and
 * the plain fields of BackupSchedule. Loading and saving share one path and one reader, so both
 * give the same shape. A save refreshes the provider, which makes its watchers see the new
 * schedule.
 */
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { explained } from '#core/api/explained.ts';
import { dataIn } from '#core/api/own-answer.ts';
import { withFormNames } from '#core/api/refused-fields.ts';
import { type Weekday, weekdays } from '#core/codes/weekdays.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { textOf } from '#core/data/json-values.ts';
import { text } from '#core/l10n/text.ts';
import { type Container, liveBy } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';

/** When the server makes backups, and who gets an e-mail about them. Stored on the server only. */
export interface BackupSchedule {
  readonly weekly: boolean;
  readonly weekday: Weekday;
  /** Empty if nobody gets an e-mail. */
  readonly email: string;
}

const path = '/api/v1/settings/backup';

/**
 * Leads from the server's keys to the form's field names, so that a refused "backup.email" can be
 * shown at the email field.
 */
const formNames = { 'backup.schedule': 'weekly', 'backup.weekday': 'weekday', 'backup.email': 'email' };

export const scheduleNeedsServer = text(
  'Connexion requise : la programmation est enregistrée sur le serveur.',
  'Connection required: the schedule is saved on the server.',
  'الاتصال مطلوب: تُحفَظ البرمجة على الخادم.',
);

export const scheduleFailed = text(
  "La programmation n'a pas pu être chargée ou enregistrée.",
  'The schedule could not be loaded or saved.',
  'تعذّر تحميل البرمجة أو حفظها.',
);

/**
 * Runs while the module loads, so scheduleOf must remain a hoisted function declaration. The
 * constant readSchedule may stand further down, as only the callback uses it.
 */
export const backupScheduleProvider = liveBy('backupSchedule', shopIdProvider, scheduleOf({}), (ref) =>
  ref.watch(apiClientProvider).call({ path, read: readSchedule }),
);

/** Returns the schedule as the server has stored it. */
export async function saveBackupSchedule(
  container: Pick<Container, 'read' | 'refresh'>,
  { weekly, weekday, email }: BackupSchedule,
): Promise<BackupSchedule> {
  // The weekday is sent even when backups are off. A blank address becomes null, which scheduleOf
  // reads back as an empty text.
  const body = {
    'backup.schedule': weekly ? 'weekly' : 'off',
    'backup.weekday': weekday,
    'backup.email': email.trim() || null,
  };
  const call = container.read(serverActionProvider).change({ path, body, read: readSchedule });
  const words = { offline: scheduleNeedsServer, other: scheduleFailed };
  const stored = await explained(call, words).catch((error) => {
    throw withFormNames(error, formNames);
  });
  // Reached only after a successful save, since a failure has been thrown above.
  container.refresh(backupScheduleProvider);
  return stored;
}

const readSchedule = (answer: unknown) => scheduleOf(required(dataIn(answer), 'backup', 'object'));

/**
 * An empty object gives no weekly backup, "fri" and no address.
 */
function scheduleOf(backup: JsonObject): BackupSchedule {
  return {
    weekly: backup['backup.schedule'] === 'weekly',
    weekday: weekdays.read(backup['backup.weekday']) ?? 'fri',
    email: textOf(backup['backup.email']) ?? '',
  };
}
