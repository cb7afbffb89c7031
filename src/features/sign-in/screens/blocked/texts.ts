/*
 * Holds the texts of the blocked screen, the wipe view and the support export in French, English
 * and Arabic. The wipe view combines a title, a message and a question from them, depending on the
 * wipe reason. A placeholder such as {shop} is filled by its name, so it must be spelled the same
 * in each language.
 */
import { text } from '#core/l10n/text.ts';

/**
 * The title if concernsOtherShop accepts the wipe reason. Otherwise the title tells why the member
 * was signed out.
 */
export const otherShopTitle = text(
  "Cet appareil contient des données d'une autre boutique.",
  'This device holds data of another shop.',
  'يحتوي هذا الجهاز على بيانات متجر آخر.',
);
/**
 * {shop} is the shop of the current session, which is about to be opened, not the one whose data
 * is on the device. The wipe view shows a sign-out button along with this advice.
 */
export const otherShopMessage = text(
  "Elles seront effacées pour ouvrir {shop}. Pour les envoyer d'abord, déconnectez-vous puis reconnectez-vous à l'autre boutique.",
  'It will be erased to open {shop}. To send it first, sign out, then sign in to the other shop.',
  'ستُمسح لفتح {shop}. لإرسالها أولًا، سجّل الخروج ثم سجّل الدخول إلى المتجر الآخر.',
);
/**
 * Replaces otherShopMessage for the reason deleted_shop, because a closed shop cannot take the
 * data even if the user signs in there first.
 */
export const deletedShopMessage = text(
  "Elles seront effacées pour ouvrir {shop}. L'autre boutique est fermée : elle ne peut plus rien recevoir.",
  'It will be erased to open {shop}. The other shop is closed: it can no longer receive anything.',
  'ستُمسح لفتح {shop}. المتجر الآخر مغلق: لم يعد بإمكانه استلام أي شيء.',
);
/**
 * Names no shop, as it is for wipes that do not concern another one.
 */
export const revokedMessage = text(
  'Les données de cet appareil vont être effacées.',
  "This device's data is about to be erased.",
  'ستُمسح بيانات هذا الجهاز.',
);

/**
 * Labels both the button on the page and the one that confirms in the dialog.
 */
export const erase = text(
  "Effacer les données de l'appareil",
  "Erase this device's data",
  'مسح بيانات الجهاز',
);
/**
 * Title of the question before erasing, which is skipped when nothing would be lost.
 */
export const eraseWithoutExport = text(
  'Effacer sans exporter ?',
  'Erase without exporting?',
  'المسح دون تصدير؟',
);
export const lostForGood = text(
  'Les modifications non synchronisées seront perdues définitivement.',
  'The unsynced changes will be lost for good.',
  'ستضيع التعديلات غير المُزامَنة نهائيًا.',
);
export const eraseFailed = text(
  "L'effacement a échoué. Réessayez.",
  'Erasing failed. Try again.',
  'فشل المسح. أعد المحاولة.',
);

/**
 * Takes the place of signInToContinue on the blocked screen once the wipe is done.
 */
export const erased = text(
  'Vos données locales ont été effacées. Reconnectez-vous pour continuer.',
  'Your local data was erased. Sign in again to continue.',
  'تم مسح بياناتك المحلية. سجّل الدخول من جديد للمتابعة.',
);
export const signInToContinue = text(
  'Reconnectez-vous pour continuer sur cet appareil.',
  'Sign in again to continue on this device.',
  'سجّل الدخول من جديد للمتابعة على هذا الجهاز.',
);
export const ownerOnly = text(
  "Seul le propriétaire de l'atelier peut le rouvrir.",
  "Only the shop's owner can open it again.",
  'وحده مالك الورشة يستطيع فتحه من جديد.',
);
export const signInAgain = text('Se reconnecter', 'Sign in again', 'تسجيل الدخول من جديد');

export const exportBackup = text(
  'Exporter une sauvegarde chiffrée',
  'Export an encrypted backup',
  'تصدير نسخة احتياطية مشفّرة',
);
/**
 * Stands below the export button and appears only together with it.
 */
export const whoOpensIt = text(
  'Seul le support Tolvanix peut ouvrir ce fichier. Envoyez-le à votre responsable ou au support pour récupérer ces modifications.',
  'Only Tolvanix support can open this file. Send it to your manager or to support to recover these changes.',
  'وحده دعم Tolvanix يستطيع فتح هذا الملف. أرسله إلى مسؤولك أو إلى الدعم لاسترجاع هذه التعديلات.',
);
export const exported = text(
  'Sauvegarde chiffrée exportée.',
  'Encrypted backup exported.',
  'تم تصدير النسخة الاحتياطية المشفّرة.',
);
export const exportFailed = text(
  "L'export a échoué. Réessayez.",
  'The export failed. Try again.',
  'فشل التصدير. أعد المحاولة.',
);
