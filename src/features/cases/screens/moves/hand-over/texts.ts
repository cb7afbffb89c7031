/*
 * Holds the wording of the hand-over dialog and of the screen that follows it, in the order
 * French, English, Arabic. Components pass an entry to the function from `useText`, together with
 * values for the names in braces. Two shared words are passed on from the common list, one of them
 * under another name, so that the components here can take their wording from a single module.
 */
import { text } from '#core/l10n/text.ts';

export { devices, stillOwed as remaining } from '#core/l10n/words.ts';

/**
 * Handing over and returning unrepaired open the same dialog, so its action and its title come in
 * pairs, and the wording tells the two apart.
 */
export const handOver = text('Remettre au client', 'Hand over', 'تسليم للزبون');
export const giveBack = text('Rendre au client', 'Return to customer', 'إرجاع للزبون');
/**
 * The name in braces has to be the same in all three languages, because the caller passes one set
 * of values without knowing which language is shown.
 */
export const handOverTitle = text(
  'Remise au client · {reference}',
  'Hand-over · {reference}',
  'تسليم للزبون · {reference}',
);
export const giveBackTitle = text(
  'Rendre au client · {reference}',
  'Return to customer · {reference}',
  'إرجاع للزبون · {reference}',
);

/**
 * Shown above the checkboxes only if there are devices to tick.
 */
export const tickDevices = text(
  'Cochez chaque appareil remis au client.',
  'Tick each device handed to the customer.',
  'حدّد كل جهاز سُلّم للزبون.',
);
/**
 * Takes the place of the decision label as soon as a device is ticked.
 */
export const handedOver = text('Remis', 'Handed over', 'تم التسليم');
export const devicesMissing = text(
  'Tous les appareils de la réparation doivent être remis.',
  'Every device of the repair must be handed over.',
  'يجب تسليم جميع أجهزة هذا الإصلاح.',
);
/**
 * Words the absence of devices as something that passes with the next sync, not as a mistake of
 * the member.
 */
export const devicesOnTheirWay = text(
  'Les appareils de cette réparation arrivent avec la prochaine synchronisation.',
  'The devices of this repair arrive with the next sync.',
  'تصل أجهزة هذا الإصلاح مع المزامنة القادمة.',
);
export const diagnosisFee = text('Frais de diagnostic', 'Diagnosis fee', 'رسوم التشخيص');

export const checks = text('Tests', 'Checks', 'الاختبارات');
export const checksHint = text(
  'Testez chaque appareil devant le client avant de le remettre.',
  'Test each device in front of the customer before handing it back.',
  'اختبر كل جهاز أمام الزبون قبل تسليمه.',
);

export const payment = text('Paiement', 'Payment', 'الدفع');
export const billed = text('Facturé', 'Billed', 'المفوتر');
/**
 * The amount beside it leaves out write-offs, which are listed separately, so it matches what the
 * customer really paid.
 */
export const paid = text('Déjà payé', 'Already paid', 'المدفوع سابقًا');
export const collect = text('Encaisser le solde', 'Collect the balance', 'تحصيل المبلغ المتبقي');
/**
 * Names no amount, because the checkbox shows it as its detail.
 */
export const leaveDebt = text(
  'Laisser le solde en dette',
  'Leave the balance as debt',
  'ترك المبلغ المتبقي دَينًا',
);
/**
 * Replaces that amount when the member may not leave a debt, and so explains why the checkbox is
 * disabled.
 */
export const permissionRequired = text('Autorisation requise', 'Permission required', 'يتطلب إذنًا');
/**
 * Names the same two ways out that the payment section offers: the collect button and the debt
 * checkbox.
 */
export const balanceOpen = text(
  'Encaissez le solde ou laissez-le en dette.',
  'Collect the balance or leave it as debt.',
  'حصّل المبلغ المتبقي أو اتركه دَينًا.',
);
/**
 * Used when nothing is due and there is no surplus, unless the quote was refused. The next step is
 * the screen that offers to print the invoice.
 */
export const settled = text(
  "Solde réglé — les documents seront disponibles à l'étape suivante.",
  'Balance settled — the documents are available at the next step.',
  'تم تسديد المبلغ المتبقي — ستتوفر الوثائق في الخطوة التالية.',
);
/** For a device that goes back unrepaired: it has no warranty, and often no invoice. */
export const nothingDue = text('Solde réglé.', 'Balance settled.', 'تم تسديد المبلغ المتبقي.');
/**
 * The amount arrives already formatted as money, so the sentence adds no currency of its own.
 */
export const hasCredit = text(
  'Le client a un avoir de {amount}, qui peut payer ce reste.',
  'The customer has a credit of {amount}, which can pay this balance.',
  'للزبون رصيد دائن قدره {amount} يمكن أن يدفع به هذا المتبقي.',
);
/**
 * Appears only when nothing remains to be paid and the surplus counts as credit. It excludes the
 * note about a settled balance.
 */
export const surplusIsCredit = text(
  "Trop-perçu de {amount} : il devient l'avoir du client, à utiliser ou à rembourser.",
  "Overpayment of {amount}: it becomes the customer's credit, to be spent or refunded.",
  'مبلغ زائد قدره {amount}: يصبح رصيدًا للزبون، يستعمله أو يسترجعه.',
);

export const idCheck = text("Pièce d'identité", 'ID check', 'بطاقة الهوية');
/**
 * Replaces the plain label when the check is not required, so that the member knows it may be
 * skipped.
 */
export const optionalIdCheck = text(
  "Pièce d'identité (facultative)",
  'ID check (optional)',
  'بطاقة الهوية (اختيارية)',
);
export const idTypeMissing = text(
  "Choisissez le type de pièce d'identité.",
  'Choose the type of ID.',
  'اختر نوع وثيقة الهوية.',
);
export const lastFour = text(
  '4 derniers caractères du numéro',
  'Last 4 characters of the number',
  'آخر 4 خانات من الرقم',
);
/**
 * The field stops input after four characters but accepts fewer, so the text asks for exactly
 * four.
 */
export const notFour = text(
  'Saisissez exactement 4 lettres ou chiffres.',
  'Enter exactly 4 letters or digits.',
  'أدخل 4 أحرف أو أرقام بالضبط.',
);

export const signature = text('Signature', 'Signature', 'التوقيع');
export const clearSignature = text('Effacer la signature', 'Clear signature', 'مسح التوقيع');
export const signatureArea = text(
  'Zone de signature du client',
  'Customer signature area',
  'منطقة توقيع الزبون',
);
export const signatureMissing = text(
  'La signature du client est obligatoire.',
  'The customer signature is required.',
  'توقيع الزبون إلزامي.',
);

/**
 * Chosen on the last screen when the repair ended as `returned_unrepaired`. Any other end gets the
 * text for a delivery.
 */
export const returned = text(
  "Appareil rendu — réparation déplacée dans l'historique",
  'Device returned — repair moved to history',
  'تم إرجاع الجهاز — نُقل الإصلاح إلى السجل',
);
export const delivered = text(
  "Réparation livrée — déplacée dans l'historique",
  'Repair delivered — moved to history',
  'تم تسليم الإصلاح — نُقل إلى السجل',
);
/**
 * Labels the button on the last screen, which is left out for demo repairs and for members who may
 * not create repairs.
 */
export const newForCustomer = text(
  'Nouvelle réparation pour ce client',
  'New repair for this customer',
  'إصلاح جديد لهذا الزبون',
);
