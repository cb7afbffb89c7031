/*
 * Decides which explanation belongs to an error that stops the app. A lost connection is explained
 * from the constants here by its reason. For anything else the explanations about data are
 * imported on demand, and the general text remains as the last resort. StartProblemView draws the
 * result, and DeviceGate uses hostGone directly for its banner.
 */
import { retry } from '#core/l10n/messages.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { DeviceLostError } from '#platform/host/device-lost.ts';

/** Why the app cannot start or continue, and what the user can do about it. */
export interface StartProblem {
  readonly title: Text;
  readonly message: Text;
  /**
   * Only the label of the button. What a press does is decided by StartProblemView from the error,
   * so a new label does not change the action.
   */
  readonly remedy: Text;
}

/**
 * Shared by the two cases in which a press takes over from another window.
 */
const useHere = text('Utiliser ici', 'Use it here', 'استخدامه هنا');

/**
 * Trying again here does not take over, as this browser has no access yet. It helps once the right
 * address has been opened.
 */
const locked = {
  title: text(
    "Ouvrez Tolvanix par l'adresse qu'il affiche",
    'Open Tolvanix by the address that it shows',
    'افتح Tolvanix بالعنوان الذي يعرضه',
  ),
  message: text(
    "Ce navigateur n'a pas encore accès aux données de cet appareil. Relancez Tolvanix : il ouvre la bonne fenêtre, ou affiche l'adresse complète à copier ici.",
    'This browser may not reach the data on this device yet. Start Tolvanix again: it opens the right window, or shows the whole address to copy here.',
    'لا يمكن لهذا المتصفح بعد الوصول إلى بيانات هذا الجهاز. شغّل Tolvanix من جديد: سيفتح النافذة الصحيحة أو يعرض العنوان الكامل لنسخه هنا.',
  ),
  remedy: retry,
};

/**
 * Found when connecting, while another window holds the device. The text warns that the other
 * window will stop, because the press takes over.
 */
const openElsewhere = {
  title: text('Tolvanix est déjà ouvert', 'Tolvanix is already open', 'Tolvanix مفتوح بالفعل'),
  message: text(
    "Il est ouvert dans une autre fenêtre de cet appareil. Continuez là-bas, ou utilisez-le ici : l'autre fenêtre s'arrêtera.",
    'It is open in another window on this device. Go on there, or use it here: the other window will stop.',
    'إنه مفتوح في نافذة أخرى على هذا الجهاز. تابع هناك، أو استخدمه هنا فتتوقف النافذة الأخرى.',
  ),
  remedy: useHere,
};

/**
 * The reverse of openElsewhere: this window was in use until another one took the device. Going on
 * here takes it back.
 */
const takenOver = {
  title: text(
    'Tolvanix continue dans une autre fenêtre',
    'Tolvanix goes on in another window',
    'يتابع Tolvanix في نافذة أخرى',
  ),
  message: text(
    'Vous pouvez fermer cette fenêtre, ou reprendre ici.',
    'You can close this window, or go on here instead.',
    'يمكنك إغلاق هذه النافذة أو المتابعة هنا.',
  ),
  remedy: useHere,
};

/**
 * Exported for the banner of DeviceGate, so that the banner and the full page say the same.
 */
export const hostGone = {
  title: text('Tolvanix ne répond plus', 'Tolvanix does not answer', 'لا يستجيب Tolvanix'),
  message: text(
    'Le programme Tolvanix de cet appareil est arrêté. Relancez-le : il ouvre une nouvelle fenêtre. Ce qui était enregistré est conservé.',
    'The Tolvanix program on this device has stopped. Start it again: it opens a new window. What was saved is kept.',
    'توقف برنامج Tolvanix على هذا الجهاز. شغّله من جديد وسيفتح نافذة جديدة. ما حُفظ ما زال محفوظًا.',
  ),
  remedy: text('Se reconnecter', 'Reconnect', 'إعادة الاتصال'),
};

/**
 * The only text here with {detail}, which StartProblemView fills with the error as a string.
 * Support has nothing else to go by in this case.
 */
const unknown = {
  title: text('Tolvanix ne peut pas continuer', 'Tolvanix cannot go on', 'لا يستطيع Tolvanix المتابعة'),
  message: text(
    'Réessayez. Si cela continue, contactez le support avec ce message : {detail}',
    'Try again. If it goes on, contact support with this message: {detail}',
    'أعد المحاولة. إذا استمر ذلك فاتصل بالدعم مع هذه الرسالة: {detail}',
  ),
  remedy: retry,
};

/** Explains an error. The explanations for problems with the data are only loaded when they are needed. */
export async function startProblemOf(error: unknown): Promise<StartProblem> {
  // Looks up the reason by name; a new reason needs an entry here. Both 'gone' and 'transaction'
  // lead to hostGone.
  if (error instanceof DeviceLostError)
    return { locked, openElsewhere, takenOver, gone: hostGone, transaction: hostGone }[error.reason];
  // The import itself can fail, for instance when the host that serves it has stopped. That
  // becomes undefined, so the user still gets the general text and not an empty page.
  const known = await import('./data-problem.ts').catch(() => undefined);
  return known?.dataProblemOf(error) ?? unknown;
}
