/*
 * Holds the texts of the dialogs that ask for a secret or delete an account. Each `text` call
 * takes the French, English and Arabic wording in that order, and the components translate it with
 * `useText` when they render. A change of meaning has to be made in all three languages.
 */
import { text } from '#core/l10n/text.ts';

/**
 * `SecretField` picks between this label and the next one, depending on which secret it is given.
 */
export const currentPassword = text('Mot de passe actuel', 'Current password', 'كلمة المرور الحالية');
export const currentPin = text('Code PIN actuel', 'Current PIN', 'رمز PIN الحالي');

/**
 * Labels the first of the two PIN fields in `PinDialog`; the next text labels its repetition.
 */
export const newPin = text('Nouveau code PIN', 'New PIN', 'رمز PIN الجديد');
export const confirmPin = text('Confirmer le code PIN', 'Confirm PIN', 'تأكيد رمز PIN');

export const emailAddress = text('Adresse e-mail', 'Email address', 'البريد الإلكتروني');
/**
 * The e-mail dialog shows this or the PIN wording below, matching the secret it asks for. The two
 * should differ in that word only.
 */
export const confirmWithPassword = text(
  "Pour ajouter, changer ou retirer l'e-mail, confirmez avec votre mot de passe.",
  'To add, change or remove the email, confirm with your password.',
  'لإضافة البريد الإلكتروني أو تغييره أو إزالته، أكّد بكلمة المرور.',
);
export const confirmWithPin = text(
  "Pour ajouter, changer ou retirer l'e-mail, confirmez avec votre code PIN.",
  'To add, change or remove the email, confirm with your PIN.',
  'لإضافة البريد الإلكتروني أو تغييره أو إزالته، أكّد برمز PIN.',
);

/**
 * The keys are the scopes that `DeletionDialog` works out, and it reads the same three fields from
 * either entry, so both need all of them. The title also labels the button that deletes. The 30
 * days for the shop are written out in `explanation` and in `understood`, in each language, and
 * have to be changed together.
 */
export const deletions = {
  shop: {
    title: text("Supprimer l'atelier", 'Delete the shop', 'حذف الورشة'),
    explanation: text(
      "Supprimer le compte du propriétaire supprime l'atelier. Il est fermé tout de suite pour toute l'équipe. Vous pouvez encore vous connecter pendant 30 jours pour exporter les données ; tout est ensuite supprimé. Téléchargez avant cela les documents que la loi vous impose de conserver.",
      "Deleting the owner's account deletes the shop. It closes at once for the whole team. You can still sign in for 30 days to export the data; everything is then deleted. Before that, download the records that the law requires you to keep.",
      'حذف حساب المالك يحذف الورشة. تُغلق فورًا أمام الفريق كله. يمكنك تسجيل الدخول خلال 30 يومًا لتصدير البيانات، ثم يُحذف كل شيء. نزّل قبل ذلك السجلات التي يفرض عليك القانون حفظها.',
    ),
    understood: text(
      "Je comprends que l'atelier sera fermé maintenant et ses données supprimées dans 30 jours.",
      'I understand the shop closes now and its data is deleted in 30 days.',
      'أفهم أن الورشة ستُغلق الآن وأن بياناتها ستُحذف بعد 30 يومًا.',
    ),
  },
  account: {
    title: text('Supprimer mon compte', 'Delete my account', 'حذف حسابي'),
    explanation: text(
      "Votre nom, votre téléphone, votre e-mail et vos codes d'accès sont effacés tout de suite et vous êtes déconnecté partout. Les réparations et paiements que vous avez saisis restent dans l'atelier, sans votre nom. C'est définitif.",
      'Your name, phone, e-mail and sign-in codes are erased at once and you are signed out everywhere. The repairs and payments you entered stay in the shop, without your name. This cannot be undone.',
      'يُمحى اسمك وهاتفك وبريدك الإلكتروني ورموز دخولك فورًا ويُسجَّل خروجك من كل الأجهزة. تبقى الإصلاحات والمدفوعات التي أدخلتها في الورشة، دون اسمك. هذا الإجراء نهائي.',
    ),
    understood: text(
      'Je comprends que mon compte sera supprimé définitivement.',
      'I understand my account will be deleted for good.',
      'أفهم أن حسابي سيُحذف نهائيًا.',
    ),
  },
};
/**
 * Shown for both scopes. The order in the sentence follows the dialog's `save`, which sends the
 * waiting changes before it asks for the deletion.
 */
export const deviceErased = text(
  "Ce qui attend sur cet appareil est envoyé, puis les données de l'atelier y sont effacées.",
  "What waits on this device is sent, then the shop's data on it is erased.",
  'يُرسَل ما ينتظر على هذا الجهاز، ثم تُمسح بيانات الورشة منه.',
);
/**
 * Appears as the problem of the checkbox as long as it is not ticked, and so holds back the
 * deletion.
 */
export const tickToConfirm = text(
  'Cochez la case pour confirmer la suppression.',
  'Tick the box to confirm the deletion.',
  'حدّد المربع لتأكيد الحذف.',
);
