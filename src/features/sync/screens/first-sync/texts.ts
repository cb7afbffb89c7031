/*
 * Holds the wording of the first sync screen in French, English and Arabic, in that order. Names
 * in braces are filled in by the components at render time, so each must be spelled the same in
 * all three languages and in the calling code.
 */
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

export const firstSync = text('Première synchronisation', 'First sync', 'المزامنة الأولى');
export const introduction = text(
  'Nous copions les données de votre atelier sur cet appareil. Ensuite, vous pourrez travailler sans connexion.',
  "We are copying your shop's data to this device. You can then work offline.",
  'ننسخ بيانات ورشتك إلى هذا الجهاز. بعد ذلك يمكنك العمل دون إنترنت.',
);

/**
 * Looked up by the phase of the snapshot progress, so a new phase needs an entry here.
 * CopyProgress also uses 'done' when there is no progress at all. Only 'downloading' has places
 * for the megabytes.
 */
export const phases = {
  preparing: text(
    'Préparation des données sur le serveur…',
    'Preparing the data on the server…',
    'جارٍ تجهيز البيانات على الخادم…',
  ),
  downloading: text(
    'Téléchargement : {done} Mo sur {total} Mo',
    'Downloading: {done} MB of {total} MB',
    'التنزيل: {done} ميغابايت من {total} ميغابايت',
  ),
  importing: text("Enregistrement sur l'appareil…", 'Saving on this device…', 'جارٍ الحفظ على الجهاز…'),
  done: text(
    'Récupération des dernières modifications…',
    'Getting the latest changes…',
    'جارٍ جلب آخر التعديلات…',
  ),
};
/**
 * Shown only when an estimate exists.
 */
export const minutesLeft = text(
  'Environ {minutes} min restantes',
  'About {minutes} min left',
  'حوالي {minutes} د متبقية',
);

/**
 * Looked up by the name of a step, so the keys must stay equal to the names in the first sync
 * view.
 */
export const steps = {
  customers: words.customers,
  cases: words.repairs,
  parts: text('Pièces', 'Parts', 'قطع الغيار'),
};
export const complete = text('Terminé', 'Done', 'اكتمل');
/**
 * For a step whose total is not known yet; receivedOf takes over once it is.
 */
export const received = text('Reçus : {count}', 'Received: {count}', 'المستلَم: {count}');
export const receivedOf = text('{count} sur {total}', '{count} of {total}', '{count} من {total}');
export const photos = text('Photos', 'Photos', 'الصور');
export const photosLater = text("Téléchargées à l'ouverture", 'Downloaded when opened', 'تُحمَّل عند فتحها');

/**
 * Also shown after ten seconds without a sign from the server, and to a member whose session is
 * offline.
 */
export const connectionLost = text(
  'Connexion perdue. La synchronisation reprendra automatiquement.',
  'Connection lost. Sync will resume automatically.',
  'انقطع الاتصال. ستُستأنف المزامنة تلقائيًا.',
);
/**
 * Shown only when the last failure, or the phase in its place, is 'error'.
 */
export const syncFailed = text(
  'La synchronisation a échoué. Nouvel essai automatique.',
  'Sync failed. It will be retried automatically.',
  'فشلت المزامنة. ستُعاد المحاولة تلقائيًا.',
);
export const retryNow = text('Réessayer maintenant', 'Retry now', 'إعادة المحاولة الآن');
export const goOnInBackground = text(
  'Continuer en arrière-plan',
  'Continue in the background',
  'المتابعة في الخلفية',
);
