/*
 * Turns an error from opening the shop's data into the words and button label that the user sees.
 * One function compares the error with known classes first and with message texts last, and hands
 * back one of the constant explanations, or undefined when nothing fits. startProblemOf loads this
 * code on demand, puts its own general explanation in the place of undefined, and StartProblemView
 * draws the result. The explanations hold no state and no placeholders, so the same object can be
 * handed out again and again.
 */
import { NewerDatabaseException } from '#core/db/upgrade.ts';
import { retry } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import {
  DatabaseKeyCorruptedException,
  DatabaseKeyLostException,
  KeyOutOfReachException,
  SqlCipherUnavailableException,
  SqlError,
} from '#platform/sql-engine.ts';
import type { StartProblem } from './start-problem.ts';

/**
 * Shown for DatabaseKeyLostException: there is no key at all, unlike keyCorrupted, where a key is
 * stored but does not fit. The text sends people to their usual account first, and warns against
 * deleting, because the data are still there and open again once the key is back.
 */
const keyLost = {
  title: text(
    'La clé de vos données est introuvable',
    'The key to your data is missing',
    'مفتاح بياناتك مفقود',
  ),
  message: text(
    "Les données de l'atelier sont toujours sur cet appareil, intactes, mais la clé qui les ouvre n'y est plus. Ouvrez l'appareil avec votre compte habituel. Si c'est déjà le cas, ne supprimez rien et contactez le support.",
    'The shop data are still on this device, untouched, but the key that opens them is gone. Sign in to the device with your usual account. If you already have, delete nothing and contact support.',
    'بيانات الورشة ما زالت على هذا الجهاز كما هي، لكن المفتاح الذي يفتحها لم يعد موجودًا. افتح الجهاز بحسابك المعتاد. إذا كنت تستعمله بالفعل فلا تحذف شيئًا واتصل بالدعم.',
  ),
  remedy: retry,
};

/**
 * The key may well exist here, but the keyring does not hand it over. Unlocking happens outside
 * the app, so the button only has to start the page again, which asks for the key anew.
 */
const keyringClosed = {
  title: text(
    'Le trousseau de cet appareil est fermé',
    "This device's keyring is closed",
    'سلسلة مفاتيح هذا الجهاز مغلقة',
  ),
  message: text(
    "Il garde la clé de vos données, qui n'ont pas été touchées. Déverrouillez-le avec le mot de passe de votre session, puis réessayez. S'il est ouvert, ne supprimez rien et contactez le support.",
    'It keeps the key to your data, which have not been touched. Unlock it with the password of your account on this device, then try again. If it is open, delete nothing and contact support.',
    'إنها تحفظ مفتاح بياناتك التي لم تُمس. افتحها بكلمة مرور حسابك على هذا الجهاز ثم أعد المحاولة. إذا كانت مفتوحة فلا تحذف شيئًا واتصل بالدعم.',
  ),
  remedy: retry,
};

/**
 * Trying again is offered as everywhere, but the text does not promise that it helps. It asks for
 * support instead, since the user has no means to mend a stored key.
 */
const keyCorrupted = {
  title: text('La clé de vos données est abîmée', 'The key to your data is damaged', 'مفتاح بياناتك تالف'),
  message: text(
    "Les données de l'atelier sont toujours sur cet appareil, intactes, mais la clé enregistrée ne peut pas les ouvrir. Ne supprimez rien et contactez le support.",
    'The shop data are still on this device, untouched, but the stored key cannot open them. Delete nothing and contact support.',
    'بيانات الورشة ما زالت على هذا الجهاز كما هي، لكن المفتاح المحفوظ لا يستطيع فتحها. لا تحذف شيئًا واتصل بالدعم.',
  ),
  remedy: retry,
};

/**
 * The fault lies with the installation and not with the data, so this is the one text that asks
 * for a new installation. It says that the data are untouched, so that nobody takes them for lost.
 */
const engineMissing = {
  title: text('Tolvanix est mal installé', 'Tolvanix is not fully installed', 'تثبيت Tolvanix غير مكتمل'),
  message: text(
    "Il manque le programme qui lit les données chiffrées. Réinstallez Tolvanix sur cet appareil. Vos données n'ont pas été touchées.",
    'The program that reads the encrypted data is missing. Install Tolvanix on this device again. Your data have not been touched.',
    'البرنامج الذي يقرأ البيانات المشفرة غير موجود. أعد تثبيت Tolvanix على هذا الجهاز. لم تُمس بياناتك.',
  ),
  remedy: retry,
};

/**
 * The data were written by a newer version than the one that runs now. Trying again before the
 * update leads back to this same screen.
 */
const newerFile = {
  title: text('Tolvanix doit être mis à jour', 'Tolvanix needs an update', 'يحتاج Tolvanix إلى تحديث'),
  message: text(
    "Les données de cet appareil viennent d'une version plus récente. Installez la dernière version, puis réessayez. Vos données n'ont pas été touchées.",
    'The data on this device come from a newer version. Install the latest version, then try again. Your data have not been touched.',
    'بيانات هذا الجهاز من إصدار أحدث. ثبّت آخر إصدار ثم أعد المحاولة. لم تُمس بياناتك.',
  ),
  remedy: retry,
};

/**
 * Chosen by the text of an SqlError and not by a class of its own. That text cannot tell a damaged
 * file from one that belongs to another device, so the message names both.
 */
const unreadableFile = {
  title: text("Vos données ne s'ouvrent pas", 'Your data cannot be opened', 'تعذّر فتح بياناتك'),
  message: text(
    "Le fichier des données est abîmé, ou il vient d'un autre appareil. Il a été laissé tel quel. Ne supprimez rien et contactez le support.",
    'The data file is damaged, or comes from another device. It was left as it is. Delete nothing and contact support.',
    'ملف البيانات تالف أو جاء من جهاز آخر. تُرك كما هو. لا تحذف شيئًا واتصل بالدعم.',
  ),
  remedy: retry,
};

/**
 * Something the user can solve alone: once there is space, the button starts the page again and
 * the opening is tried from the beginning.
 */
const diskFull = {
  title: text('Cet appareil est plein', 'This device is full', 'هذا الجهاز ممتلئ'),
  message: text(
    "Il n'y a plus de place pour enregistrer. Libérez de l'espace, puis réessayez. Vos données n'ont pas été touchées.",
    'There is no room left to save anything. Free some space, then try again. Your data have not been touched.',
    'لم تبقَ مساحة للحفظ. حرّر بعض المساحة ثم أعد المحاولة. لم تُمس بياناتك.',
  ),
  remedy: retry,
};

/** Explains why the data on this device cannot be opened. Undefined for unknown errors. */
export function dataProblemOf(error: unknown): StartProblem | undefined {
  // The checks by class come before those by text. An error of these classes is therefore
  // explained by what it is, whatever words its message holds.
  if (error instanceof DatabaseKeyLostException) return keyLost;
  if (error instanceof DatabaseKeyCorruptedException) return keyCorrupted;
  if (error instanceof KeyOutOfReachException) return keyringClosed;
  if (error instanceof SqlCipherUnavailableException) return engineMissing;
  if (error instanceof NewerDatabaseException) return newerFile;
  // The class alone says too little here, because other SQL failures share it. "sqlite
  // error(SQLITE_NOTADB): file is not a database" matches NOTADB and gives unreadableFile; an
  // SqlError with neither word goes on to the next check.
  if (error instanceof SqlError && /NOTADB|CORRUPT/.test(error.message)) return unreadableFile;
  // Accepts any Error and not just SqlError, since a full disk can also show up as ENOSPC from the
  // file system. "database or disk is full" matches by its words even without a code. A thrown
  // value that is no Error, such as a string, counts as not full.
  const isFull = error instanceof Error && /disk is full|SQLITE_FULL|SHMSIZE|ENOSPC/.test(error.message);
  // Undefined is an answer and not a failure: startProblemOf then shows its general text with the
  // error in it.
  return isFull ? diskFull : undefined;
}
