/*
 * Turns an error code from the server into a message in French, English and Arabic, or into
 * `undefined` when no table knows the code. A lookup goes through a small table of borrowed
 * messages first, then through a large one that starts from the shared error texts and adds its
 * own. The same two tables yield the type of the codes that can be explained, so adding, renaming
 * or removing an entry changes both the lookup and that type. Placeholders such as `{max_mb}` are
 * still unfilled in the result, and the caller supplies their values when it renders the text.
 */
import { errorTexts } from './error-texts.ts';
import { type Text, text } from './text.ts';

/**
 * The message for a refusal by the server, if there is one for its code. This file is large and seldom needed: import it only
 * after a refusal.
 */
export function refusalText(code: string): Text | undefined {
  // The more specific key comes first. `already_reversed` is found as
  // `errors.already_reversed.detail`, while `not_available_offline` has no such entry here and is
  // found under the plain `errors.not_available_offline`. The plain key also serves the variants,
  // because a variant is part of the code itself: `case_not_deletable.detail_parts` gives
  // `errors.case_not_deletable.detail_parts.detail`, which has no entry here, and then
  // `errors.case_not_deletable.detail_parts`, which does. A variant without an entry does not fall
  // back to the message of its base code, so a new variant needs its own text.
  const keys = [`errors.${code}.detail`, `errors.${code}`];
  // A borrowed message wins over an entry in `texts`. `rate_limited` ends at `elsewhere` with the
  // text of `errors.too_many_requests`, and the keys are not looked up. Turning the order round
  // would change the message of a code that both tables know, such as `version_conflict`.
  // `find(Boolean)` skips the `undefined` of a missing key and keeps the order of `keys`; if both
  // miss, the result is `undefined` and the caller needs a message of its own. Both tables are
  // constants declared further down, so a call before this module has finished loading would
  // throw.
  return findText(elsewhere, code) ?? keys.map((key) => findText(texts, key)).find(Boolean);
}

/** The codes that have a message. The server's refusals are held to them. */
export type ExplainedCode = keyof typeof elsewhere | CodeIn<keyof typeof texts>;

/**
 * Works backwards from a key to the code that `refusalText` accepts for it, one member of the
 * union at a time. The `.detail` pattern has to come first, because the plain pattern matches
 * those keys too and would turn `errors.pin_locked.detail` into `pin_locked.detail` instead of
 * `pin_locked`. A variant does not end in `.detail`, so `errors.invalid_transition.detail_via`
 * takes the second branch and gives `invalid_transition.detail_via`, suffix included. A key
 * without the `errors.` prefix gives `never` and drops out of the union. Keep these patterns in
 * step with the keys that `refusalText` builds.
 */
type CodeIn<Key> = Key extends `errors.${infer Code}.detail`
  ? Code
  : Key extends `errors.${infer Code}`
    ? Code
    : never;

/**
 * Takes either table under a wide type, so that any string can be looked up in it. The tables
 * themselves carry no such annotation, and must not get one: `ExplainedCode` is built from their
 * exact keys, and a `Record<string, Text>` on `elsewhere` would widen it to every string, while
 * the same on `texts` would make `CodeIn` give `never`. The key is compared as it stands, with no
 * trimming or change of case, so `PIN_LOCKED` does not find the text for `pin_locked`.
 */
function findText(all: Readonly<Record<string, Text>>, key: string): Text | undefined {
  // Only the table's own entries count. A plain object also inherits names from
  // `Object.prototype`, and `elsewhere` is searched with the bare code: without this check, the
  // code `constructor` would return a function where a `Text` is promised, and `refusalText` would
  // stop there because the value is not `undefined`. The type would not reveal it, since the index
  // signature promises a `Text` for any string. Entries that `texts` takes over from `errorTexts`
  // by spreading are own entries too, so they pass. A missing key gives `undefined`, which
  // `refusalText` relies on to try the next place.
  return Object.hasOwn(all, key) ? all[key] : undefined;
}

/** Codes that share the message of another key. */
const elsewhere = {
  device_revoked: errorTexts['errors.client.device_revoked'],
  device_mismatch: errorTexts['errors.client.device_mismatch'],
  app_update_required: errorTexts['errors.client.update_required'],
  app_version_unsupported: errorTexts['errors.client.update_required'],
  validation_failed: errorTexts['errors.client.validation_failed'],
  rate_limited: errorTexts['errors.too_many_requests'],
  permission_denied: errorTexts['errors.forbidden'],
  token_expired: errorTexts['errors.unauthenticated'],
  version_conflict: errorTexts['errors.conflict'],
  server_error: errorTexts['errors.server'],
};

/**
 * Messages by the server's error code. Some codes have variants, which the server chooses. A few texts stand for a whole kind
 * of failure.
 */
const texts = {
  ...errorTexts,
  'errors.already_reversed.detail': text(
    'Cette opération a déjà été annulée.',
    'This operation has already been reversed.',
    'تم إلغاء هذه العملية مسبقًا.',
  ),
  'errors.amount_invalid.detail': text(
    "Ce montant n'est pas valide. Corrigez-le puis réessayez.",
    'This amount is not valid. Correct it and try again.',
    'هذا المبلغ غير صالح. صحّحه ثم حاول مرة أخرى.',
  ),
  'errors.attachment_invalid_image.detail': text(
    'Cette image est illisible. Choisissez-en une autre.',
    'This image cannot be read. Choose another one.',
    'تعذّرت قراءة هذه الصورة. اختر صورة أخرى.',
  ),
  'errors.attachment_too_large.detail': text(
    'Le fichier dépasse la taille maximale de {max_mb} Mo.',
    'The file exceeds the maximum size of {max_mb} MB.',
    'يتجاوز الملف الحجم الأقصى البالغ {max_mb} ميغابايت.',
  ),
  'errors.attachment_unsupported_type.detail': text(
    "Ce type de fichier n'est pas accepté : {mime}.",
    'This file type is not accepted: {mime}.',
    'نوع الملف هذا غير مقبول: {mime}.',
  ),
  'errors.barcode_already_used.detail': text(
    'Ce code-barres est déjà utilisé par une autre pièce.',
    'This barcode is already used by another part.',
    'هذا الرمز الشريطي مستعمل لقطعة أخرى.',
  ),
  'errors.branch_not_allowed.detail': text(
    "Vous n'avez pas accès à cette succursale.",
    'You do not have access to this branch.',
    'ليس لديك وصول إلى هذا الفرع.',
  ),
  'errors.cannot_deactivate_self.detail': text(
    'Vous ne pouvez pas désactiver votre propre compte.',
    'You cannot deactivate your own account.',
    'لا يمكنك تعطيل حسابك.',
  ),
  'errors.cannot_grant_unheld_permission.detail': text(
    'Vous ne pouvez accorder que les permissions que vous avez.',
    'You can only grant permissions that you have yourself.',
    'لا يمكنك منح إلا الصلاحيات التي تملكها.',
  ),
  'errors.cannot_reverse_reversal.detail': text(
    'Une annulation ne peut pas être annulée à son tour.',
    'A reversal cannot be reversed itself.',
    'لا يمكن إلغاء عملية إلغاء.',
  ),
  'errors.case_not_deletable.detail': text(
    'Cette réparation ne peut pas être supprimée.',
    'This repair cannot be deleted.',
    'لا يمكن حذف هذا الإصلاح.',
  ),
  'errors.case_not_deletable.detail_parts': text(
    'Cette réparation a des pièces : retirez-les avant de la supprimer.',
    'This repair has parts: remove them before deleting it.',
    'يحتوي هذا الإصلاح على قطع: أزلها قبل حذفه.',
  ),
  'errors.case_not_deletable.detail_payments': text(
    'Cette réparation a des paiements : elle ne peut pas être supprimée.',
    'This repair has payments: it cannot be deleted.',
    'لهذا الإصلاح دفعات: لا يمكن حذفه.',
  ),
  'errors.case_note_not_editable.detail': text(
    "Cette note n'est plus modifiable.",
    'This note can no longer be edited.',
    'لم تعد هذه الملاحظة قابلة للتعديل.',
  ),
  'errors.case_part_not_allowed.detail': text(
    'Cette pièce ne peut pas être ajoutée à la réparation dans son état actuel.',
    'This part cannot be added to the repair in its current state.',
    'لا يمكن إضافة هذه القطعة إلى الإصلاح في حالته الحالية.',
  ),
  'errors.case_read_only_cycle.detail': text(
    'Le cycle {cycle} est en lecture seule. Les modifications se font sur le cycle en cours.',
    'Cycle {cycle} is read only. Changes are made on the current cycle.',
    'الدورة {cycle} للقراءة فقط. تتم التعديلات على الدورة الحالية.',
  ),
  'errors.cash_session_already_open.detail': text(
    'Une session de caisse est déjà ouverte.',
    'A cash session is already open.',
    'توجد جلسة صندوق مفتوحة مسبقًا.',
  ),
  'errors.cash_session_closed.detail': text(
    "Cette session de caisse est clôturée : elle n'est plus modifiable.",
    'This cash session is closed: it can no longer be changed.',
    'جلسة الصندوق هذه مُقفلة: لم يعد بالإمكان تعديلها.',
  ),
  'errors.cash_session_required.detail': text(
    "Ouvrez la caisse avant d'enregistrer une opération en espèces.",
    'Open the cash register before recording a cash operation.',
    'افتح الصندوق قبل تسجيل عملية نقدية.',
  ),
  'errors.category_in_use.detail': text(
    'Cette catégorie est encore utilisée : elle ne peut pas être supprimée.',
    'This category is still in use: it cannot be deleted.',
    'لا تزال هذه الفئة مستعملة: لا يمكن حذفها.',
  ),
  'errors.confirmation_mismatch.detail': text(
    'Le mot de confirmation ne correspond pas. Saisissez-le exactement.',
    'The confirmation word does not match. Type it exactly.',
    'كلمة التأكيد غير مطابقة. اكتبها تمامًا.',
  ),
  'errors.contact_required.detail': text(
    'Ajoutez au moins un numéro de téléphone.',
    'Add at least one phone number.',
    'أضف رقم هاتف واحدًا على الأقل.',
  ),
  'errors.count_in_progress.detail': text(
    'Un inventaire est en cours. Terminez-le avant de continuer.',
    'An inventory count is in progress. Finish it before going on.',
    'هناك جرد جارٍ. أنهِه قبل المتابعة.',
  ),
  'errors.count_not_in_progress.detail': text(
    "Cet inventaire n'est plus en cours.",
    'This inventory count is no longer in progress.',
    'لم يعد هذا الجرد جاريًا.',
  ),
  'errors.cross_tenant_write.detail': text(
    'Cet élément appartient à un autre atelier.',
    'This item belongs to another shop.',
    'هذا العنصر تابع لورشة أخرى.',
  ),
  'errors.currency_locked.detail': text(
    "La devise ne peut plus changer : l'atelier a déjà des réparations ou des paiements.",
    'The currency can no longer change: the shop already has repairs or payments.',
    'لم يعد بالإمكان تغيير العملة: للورشة إصلاحات أو دفعات مسجّلة.',
  ),
  'errors.currency_mismatch.detail': text(
    "Cette opération doit être faite dans la devise de l'atelier : {expected}.",
    "This operation must be in the shop's currency: {expected}.",
    'يجب أن تتم هذه العملية بعملة الورشة: {expected}.',
  ),
  'errors.customer_anonymized.detail': text(
    "Ce client a été anonymisé : il n'est plus modifiable.",
    'This customer was anonymised and can no longer be edited.',
    'تم إخفاء هوية هذا الزبون: لم يعد قابلًا للتعديل.',
  ),
  'errors.customer_blacklisted.detail': text(
    'Ce client est sur liste noire.',
    'This customer is on the blacklist.',
    'هذا الزبون في القائمة السوداء.',
  ),
  'errors.customer_change_blocked.detail': text(
    'Le client ne peut plus être changé ici.',
    'The customer can no longer be changed here.',
    'لم يعد بالإمكان تغيير الزبون هنا.',
  ),
  'errors.customer_has_active_cases.detail': text(
    "Ce client a des réparations en cours. Terminez-les d'abord.",
    'This customer has repairs in progress. Finish them first.',
    'لدى هذا الزبون إصلاحات جارية. أنهها أولًا.',
  ),
  'errors.customer_has_balance.detail': text(
    "Le solde de ce client n'est pas à zéro. Soldez-le d'abord.",
    "This customer's balance is not zero. Settle it first.",
    'رصيد هذا الزبون ليس صفرًا. سوِّه أولًا.',
  ),
  'errors.customer_has_open_cases.detail': text(
    "Ce client a des réparations ouvertes. Clôturez-les d'abord.",
    'This customer has open repairs. Close them first.',
    'لدى هذا الزبون إصلاحات مفتوحة. أغلقها أولًا.',
  ),
  'errors.customer_has_records.detail': text(
    'Ce client a des réparations, des ventes ou des paiements : il ne peut pas être supprimé.',
    'This customer has repairs, sales or payments and cannot be deleted.',
    'لهذا الزبون إصلاحات أو مبيعات أو دفعات: لا يمكن حذفه.',
  ),
  'errors.customer_merged.detail': text(
    'Ce client a été fusionné avec un autre. Ouvrez la fiche conservée.',
    'This customer was merged into another one. Open the one that was kept.',
    'تم دمج هذا الزبون مع زبون آخر. افتح البطاقة المُحتفَظ بها.',
  ),
  'errors.customer_required.detail': text(
    'Une vente à crédit doit être rattachée à un client.',
    'A sale on credit needs a customer.',
    'البيع بالدين يجب أن يُربط بزبون.',
  ),
  'errors.debt_not_allowed.detail': text(
    "Ce client doit régler la totalité : la vente à crédit n'est pas autorisée.",
    'This customer must pay in full: a debt is not allowed.',
    'على هذا الزبون دفع المبلغ كاملًا: البيع بالدين غير مسموح.',
  ),
  'errors.decision_target_mismatch.detail': text(
    'Cette décision ne correspond pas aux appareils de la réparation. Vérifiez-les, puis recommencez.',
    'This decision does not match the devices of the repair. Check them, then start again.',
    'لا يتوافق هذا القرار مع أجهزة الإصلاح. تحقّق منها ثم ابدأ من جديد.',
  ),
  'errors.delete_not_allowed.detail': text(
    'Cet élément ne peut pas être supprimé.',
    'This item cannot be deleted.',
    'لا يمكن حذف هذا العنصر.',
  ),
  'errors.delete_window_passed.detail': text(
    'Le délai pour supprimer cet élément est dépassé.',
    'It is too late to delete this item.',
    'انتهت مهلة حذف هذا العنصر.',
  ),
  'errors.deposit_not_available.detail': text(
    "Aucun acompte n'est possible pour cette réparation dans son état actuel.",
    'This repair cannot take a deposit in its current state.',
    'لا يمكن أخذ عربون لهذا الإصلاح في حالته الحالية.',
  ),
  'errors.device_not_shared.detail': text(
    "Cet appareil n'est pas un poste partagé : changer d'utilisateur n'y est pas possible. Connectez-vous avec votre mot de passe.",
    'This device is not a shared counter device, so users cannot switch on it. Sign in with your password.',
    'هذا الجهاز ليس جهازًا مشتركًا، فلا يمكن تبديل المستخدم عليه. سجّل الدخول بكلمة المرور.',
  ),
  'errors.diagnosis_incomplete.detail': text(
    'Complétez le diagnostic de chaque appareil avant de continuer.',
    'Complete the diagnosis of every device before going on.',
    'أكمل تشخيص كل جهاز قبل المتابعة.',
  ),
  'errors.discount_exceeds_total.detail': text(
    'La remise dépasse le total.',
    'The discount is higher than the total.',
    'الخصم أكبر من المجموع.',
  ),
  'errors.discount_limit_exceeded.detail': text(
    'Votre rôle permet une remise de {max} % au maximum.',
    'Your role allows a discount of {max}% at most.',
    'يسمح دورك بخصم أقصاه {max}%.',
  ),
  'errors.duplicate_customer_phone.detail': text(
    "Ce numéro est déjà celui d'un autre client.",
    'This number already belongs to another customer.',
    'هذا الرقم مسجّل لزبون آخر.',
  ),
  'errors.duplicate_reference.detail': text(
    'Cette référence est déjà utilisée.',
    'This reference is already used.',
    'هذا المرجع مستعمل مسبقًا.',
  ),
  'errors.duplicate_reference.detail_payment': text(
    'Un paiement porte déjà la référence {reference}.',
    'A payment already has the reference {reference}.',
    'توجد دفعة تحمل المرجع {reference}.',
  ),
  'errors.duplicate_reference.detail_quote': text(
    'Un devis porte déjà la référence {reference}.',
    'A quote already has the reference {reference}.',
    'يوجد عرض سعر يحمل المرجع {reference}.',
  ),
  'errors.duplicate_reference.detail_sale': text(
    'Une vente porte déjà la référence {reference}.',
    'A sale already has the reference {reference}.',
    'يوجد بيع يحمل المرجع {reference}.',
  ),
  'errors.duplicate_reference.detail_used_device': text(
    "Un appareil d'occasion porte déjà la référence {reference}.",
    'A used device already has the reference {reference}.',
    'يوجد جهاز مستعمل يحمل المرجع {reference}.',
  ),
  'errors.duplicate_tracking_token.detail': text(
    'Ce lien de suivi est déjà utilisé. Réessayez.',
    'This tracking link is already used. Please try again.',
    'رابط التتبع هذا مستعمل مسبقًا. حاول مرة أخرى.',
  ),
  'errors.email_not_pending.detail': text(
    "Aucune adresse e-mail n'attend de confirmation.",
    'No email address is waiting to be confirmed.',
    'لا يوجد بريد إلكتروني في انتظار التأكيد.',
  ),
  'errors.entity_deleted.detail': text(
    'Cet élément a été supprimé sur un autre appareil.',
    'This item was deleted on another device.',
    'تم حذف هذا العنصر على جهاز آخر.',
  ),
  'errors.expense_locked.detail': text(
    'Cette dépense ne peut plus être modifiée ni annulée.',
    'This expense can no longer be edited or voided.',
    'لم يعد بالإمكان تعديل هذا المصروف أو إلغاؤه.',
  ),
  'errors.export_expired.detail': text(
    'Cet export a expiré. Relancez-le.',
    'This export has expired. Start it again.',
    'انتهت صلاحية هذا التصدير. أعد إطلاقه.',
  ),
  'errors.export_not_ready.detail': text(
    "Cet export n'est pas encore prêt. Réessayez dans quelques minutes.",
    'This export is not ready yet. Try again in a few minutes.',
    'هذا التصدير غير جاهز بعد. أعد المحاولة بعد بضع دقائق.',
  ),
  'errors.export_too_large.detail': text(
    'Trop de lignes pour cet export. Réduisez la période ou exportez en Excel.',
    'Too many rows for this export. Shorten the period or export to Excel.',
    'عدد الأسطر كبير جدًا لهذا التصدير. قلّص الفترة أو صدّر إلى Excel.',
  ),
  'errors.gateway_error.detail': text(
    'La passerelle de paiement a répondu par une erreur. Réessayez.',
    'The payment gateway answered with an error. Please try again.',
    'أجابت بوابة الدفع بخطأ. حاول مرة أخرى.',
  ),
  'errors.gateway_not_allowed.detail': text(
    "Cette passerelle de paiement n'est pas autorisée pour votre atelier.",
    'This payment gateway is not allowed for your shop.',
    'بوابة الدفع هذه غير مسموحة لورشتك.',
  ),
  'errors.gateway_not_configured.detail': text(
    'Configurez la passerelle de paiement dans les paramètres.',
    'Set up the payment gateway in the settings.',
    'هيّئ بوابة الدفع في الإعدادات.',
  ),
  'errors.gateway_operation_unsupported.detail': text(
    'Cette passerelle de paiement ne permet pas cette opération.',
    'This payment gateway does not support this operation.',
    'لا تدعم بوابة الدفع هذه هذه العملية.',
  ),
  'errors.gateway_refund_failed.detail': text(
    'La passerelle de paiement a refusé le remboursement.',
    'The payment gateway refused the refund.',
    'رفضت بوابة الدفع استرجاع المبلغ.',
  ),
  'errors.id_conflict.detail': text(
    'Un autre élément porte déjà cet identifiant. Réessayez.',
    'Another item already has this identifier. Please try again.',
    'يوجد عنصر آخر بهذا المعرّف. حاول مرة أخرى.',
  ),
  'errors.idempotency_in_progress.detail': text(
    'Une requête avec la même clé Idempotency-Key est en cours de traitement. Réessayez dans quelques secondes.',
    'A request with the same Idempotency-Key is still being processed. Retry in a few seconds.',
    'يجري حاليًا معالجة طلب يحمل مفتاح Idempotency-Key نفسه. أعد المحاولة بعد بضع ثوانٍ.',
  ),
  'errors.idempotency_key_required.detail': text(
    "La requête n'a pas de clé Idempotency-Key.",
    'The request has no Idempotency-Key.',
    'لا يحمل الطلب مفتاح Idempotency-Key.',
  ),
  'errors.idempotency_key_reused.detail': text(
    'Cette clé Idempotency-Key a déjà servi pour une autre requête.',
    'This Idempotency-Key was already used for another request.',
    'استُعمل مفتاح Idempotency-Key هذا لطلب آخر.',
  ),
  'errors.impersonation_expired.detail': text(
    "L'accès du support à cet atelier a expiré.",
    "Support's access to this shop has expired.",
    'انتهت صلاحية وصول الدعم إلى هذه الورشة.',
  ),
  'errors.impersonation_forbidden_action.detail': text(
    "Le support ne peut pas effectuer cette action à la place de l'atelier.",
    'Support cannot do this on behalf of the shop.',
    'لا يمكن للدعم تنفيذ هذا الإجراء نيابةً عن الورشة.',
  ),
  'errors.impersonation_read_only.detail': text(
    "L'accès du support à cet atelier est en lecture seule.",
    "Support's access to this shop is read only.",
    'وصول الدعم إلى هذه الورشة للقراءة فقط.',
  ),
  'errors.import_file_too_large.detail': text(
    'Ce fichier est trop volumineux pour être importé. Partagez-le en plusieurs fichiers.',
    'This file is too large to import. Split it into several files.',
    'هذا الملف كبير جدًا للاستيراد. قسّمه إلى عدة ملفات.',
  ),
  'errors.import_mapping_incomplete.detail': text(
    'Associez toutes les colonnes obligatoires avant de continuer.',
    'Match all required columns before going on.',
    'اربط كل الأعمدة المطلوبة قبل المتابعة.',
  ),
  'errors.import_not_ready.detail': text(
    "Cet import n'est pas encore prêt. Réessayez dans quelques instants.",
    'This import is not ready yet. Try again in a moment.',
    'هذا الاستيراد غير جاهز بعد. أعد المحاولة بعد لحظات.',
  ),
  'errors.import_too_many_rows.detail': text(
    'Ce fichier a trop de lignes : {max} au maximum.',
    'This file has too many rows: {max} at most.',
    'يحتوي هذا الملف على أسطر كثيرة: الحد الأقصى {max}.',
  ),
  'errors.import_undo_unavailable.detail': text(
    'Cet import ne peut plus être annulé.',
    'This import can no longer be undone.',
    'لم يعد بالإمكان إلغاء هذا الاستيراد.',
  ),
  'errors.import_unsupported_format.detail': text(
    'Choisissez un fichier Excel ou CSV.',
    'Choose an Excel or CSV file.',
    'اختر ملف Excel أو CSV.',
  ),
  'errors.insufficient_credit.detail': text(
    "L'avoir du client ne suffit pas pour cette opération.",
    "The customer's credit does not cover this operation.",
    'رصيد الزبون لا يكفي لهذه العملية.',
  ),
  'errors.insufficient_stock.detail': text(
    'Stock insuffisant pour cette pièce : {available} disponible(s).',
    'Not enough stock for this part: {available} available.',
    'المخزون غير كافٍ لهذه القطعة: المتوفر {available}.',
  ),
  'errors.invalid_phone.detail': text(
    "Ce numéro de téléphone n'est pas valide.",
    'This phone number is not valid.',
    'رقم الهاتف هذا غير صالح.',
  ),
  'errors.invalid_transition.detail': text(
    "Ce changement de statut n'est pas possible.",
    'This status change is not possible.',
    'تغيير الحالة هذا غير ممكن.',
  ),
  'errors.invalid_transition.detail_decisions_accepted': text(
    'Au moins un appareil doit être accepté par le client.',
    'The customer must have accepted at least one device.',
    'يجب أن يقبل الزبون جهازًا واحدًا على الأقل.',
  ),
  'errors.invalid_transition.detail_decisions_refused': text(
    'Tous les appareils doivent être refusés par le client ou non réparables.',
    'Every device must be refused by the customer or not repairable.',
    'يجب أن تكون كل الأجهزة مرفوضة من الزبون أو غير قابلة للإصلاح.',
  ),
  'errors.invalid_transition.detail_final': text(
    'Le statut « {from} » est définitif.',
    'The status “{from}” is final.',
    'الحالة «{from}» نهائية.',
  ),
  'errors.invalid_transition.detail_used_device': text(
    "Cet appareil d'occasion ne peut pas passer de « {from} » à « {to} ».",
    'This used device cannot go from “{from}” to “{to}”.',
    'لا يمكن نقل هذا الجهاز المستعمل من «{from}» إلى «{to}».',
  ),
  'errors.invalid_transition.detail_via': text(
    "Passez d'abord par le statut « {via} ».",
    'Go through the status “{via}” first.',
    'مرّ أولًا بالحالة «{via}».',
  ),
  'errors.invitation_invalid.detail': text(
    "Cette invitation n'est plus valable. Demandez-en une nouvelle.",
    'This invitation is no longer valid. Ask for a new one.',
    'لم تعد هذه الدعوة صالحة. اطلب دعوة جديدة.',
  ),
  'errors.items_not_returned.detail': text(
    "Un collègue a ajouté un appareil qui n'a pas été rendu au client. S'il est encore à l'atelier, réessayez, puis rouvrez la réparation pour lui.",
    'A colleague has added a device that was not returned to the customer. If it is still in the shop, retry, then reopen the repair for it.',
    'أضاف زميل جهازًا لم يُعَد إلى الزبون. إذا كان لا يزال في الورشة، فأعد المحاولة، ثم أعد فتح الإصلاح من أجله.',
  ),
  'errors.items_undecided.detail': text(
    'Certains appareils attendent encore la décision du client.',
    "Some devices are still waiting for the customer's decision.",
    'بعض الأجهزة لا تزال في انتظار قرار الزبون.',
  ),
  'errors.last_super_admin.detail': text(
    'Il doit rester au moins un administrateur.',
    'At least one administrator must remain.',
    'يجب أن يبقى مدير واحد على الأقل.',
  ),
  'errors.maintenance.detail': text(
    'Tolvanix est en maintenance. Réessayez dans quelques minutes.',
    'Tolvanix is under maintenance. Try again in a few minutes.',
    'Tolvanix قيد الصيانة. أعد المحاولة بعد بضع دقائق.',
  ),
  'errors.merge_same_customer.detail': text(
    'Un client ne peut pas être fusionné avec lui-même.',
    'A customer cannot be merged with itself.',
    'لا يمكن دمج الزبون مع نفسه.',
  ),
  'errors.message_mode_off.detail': text(
    'Ce type de message est désactivé dans les paramètres.',
    'This kind of message is turned off in the settings.',
    'هذا النوع من الرسائل معطّل في الإعدادات.',
  ),
  'errors.message_not_cancellable.detail': text(
    'Ce message est déjà parti : il ne peut plus être annulé.',
    'This message has already gone out and can no longer be cancelled.',
    'أُرسلت هذه الرسالة: لم يعد بالإمكان إلغاؤها.',
  ),
  'errors.method_not_enabled.detail': text(
    'Ce mode de paiement est désactivé dans les paramètres.',
    'This payment method is turned off in the settings.',
    'طريقة الدفع هذه معطّلة في الإعدادات.',
  ),
  'errors.not_available_offline': text(
    'Cette action nécessite internet.',
    'This action needs internet.',
    'يتطلب هذا الإجراء اتصالًا بالإنترنت.',
  ),
  'errors.offline': text(
    "Vous êtes hors ligne. Les modifications seront synchronisées au retour d'internet.",
    'You are offline. Changes will sync when the connection returns.',
    'أنت غير متصل. ستتم مزامنة التعديلات عند عودة الإنترنت.',
  ),
  'errors.otp_attempts_exceeded.detail': text(
    "Trop d'essais. Réessayez plus tard.",
    'Too many attempts. Try again later.',
    'محاولات كثيرة. حاول لاحقًا.',
  ),
  'errors.otp_expired.detail': text(
    'Ce code a expiré. Demandez-en un nouveau.',
    'This code has expired. Request a new one.',
    'انتهت صلاحية هذا الرمز. اطلب رمزًا جديدًا.',
  ),
  'errors.otp_failed': text(
    "Le code n'a pas pu être vérifié. Réessayez.",
    'The code could not be checked. Please try again.',
    'تعذّر التحقق من الرمز. حاول مرة أخرى.',
  ),
  'errors.otp_invalid.detail': text(
    'Ce code est incorrect. Vérifiez-le puis réessayez.',
    'This code is wrong. Check it and try again.',
    'هذا الرمز غير صحيح. تحقق منه ثم حاول مرة أخرى.',
  ),
  'errors.otp_rate_limited.detail': text(
    'Vous avez demandé trop de codes. Réessayez plus tard.',
    'You have requested too many codes. Try again later.',
    'طلبت رموزًا كثيرة. حاول لاحقًا.',
  ),
  'errors.otp_resend_too_soon.detail': text(
    'Attendez un instant avant de demander un nouveau code.',
    'Wait a moment before requesting a new code.',
    'انتظر لحظة قبل طلب رمز جديد.',
  ),
  'errors.otp_ticket_invalid.detail': text(
    'La vérification de votre numéro a expiré. Demandez un nouveau code.',
    'Your number verification expired. Request a new code.',
    'انتهت صلاحية التحقق من رقمك. اطلب رمزًا جديدًا.',
  ),
  'errors.out_of_warranty_confirm.detail': text(
    'Cette réparation est hors garantie. Confirmez pour la rouvrir quand même.',
    'This repair is out of warranty. Confirm to reopen it anyway.',
    'هذا الإصلاح خارج الضمان. أكّد لإعادة فتحه رغم ذلك.',
  ),
  'errors.overpayment_unconfirmed.detail': text(
    'Le montant dépasse le reste à payer. Confirmez pour garder la différence en avoir.',
    'The amount is higher than the balance due. Confirm to keep the difference as credit.',
    'المبلغ أكبر من المتبقي للدفع. أكّد للاحتفاظ بالفرق كرصيد دائن.',
  ),
  'errors.owner_must_delete_shop.detail': text(
    "Le propriétaire doit supprimer l'atelier avant son compte.",
    'The owner must delete the shop before the account.',
    'على المالك حذف الورشة قبل حسابه.',
  ),
  'errors.part_barcode_exists.detail': text(
    'Ce code-barres est déjà utilisé par une autre pièce.',
    'This barcode is already used by another part.',
    'هذا الرمز الشريطي مستعمل لقطعة أخرى.',
  ),
  'errors.owner_only.detail': text(
    "Seul le propriétaire de l'atelier peut effectuer cette action.",
    "Only the shop's owner can do this.",
    'وحده مالك الورشة يمكنه تنفيذ هذا الإجراء.',
  ),
  'errors.owner_protected.detail': text(
    'Seul un propriétaire peut modifier un propriétaire.',
    'Only an owner can change an owner.',
    'لا يمكن تعديل مالك إلا من طرف مالك.',
  ),
  'errors.part_deactivate_confirm.detail': text(
    'Cette pièce a encore du stock. Confirmez pour la désactiver quand même.',
    'This part still has stock. Confirm to deactivate it anyway.',
    'لا يزال لهذه القطعة مخزون. أكّد لتعطيلها رغم ذلك.',
  ),
  'errors.part_has_history.detail': text(
    'Cette pièce a un historique : désactivez-la au lieu de la supprimer.',
    'This part has a history: deactivate it instead of deleting it.',
    'لهذه القطعة سجل: عطّلها بدل حذفها.',
  ),
  'errors.part_has_stock.detail': text(
    "Cette pièce a encore du stock. Ramenez-le d'abord à zéro.",
    'This part still has stock. Bring it to zero first.',
    'لا يزال لهذه القطعة مخزون. اجعله صفرًا أولًا.',
  ),
  'errors.part_inactive.detail': text(
    'Cette pièce est désactivée : elle ne peut plus être utilisée.',
    'This part is inactive and can no longer be used.',
    'هذه القطعة معطّلة: لم يعد بالإمكان استعمالها.',
  ),
  'errors.part_not_stocked.detail': text(
    "Le stock de cette pièce n'est pas suivi.",
    'The stock of this part is not tracked.',
    'مخزون هذه القطعة غير متابَع.',
  ),
  'errors.part_stop_tracking_confirm.detail': text(
    'Cette pièce a encore du stock. Confirmez pour arrêter son suivi quand même.',
    'This part still has stock. Confirm to stop tracking it anyway.',
    'لا يزال لهذه القطعة مخزون. أكّد لإيقاف متابعته رغم ذلك.',
  ),
  'errors.passkey_failed.detail': text(
    "La connexion par clé d'accès a échoué. Réessayez ou utilisez votre mot de passe.",
    'The passkey sign-in failed. Try again or use your password.',
    'فشل تسجيل الدخول بمفتاح المرور. حاول مرة أخرى أو استعمل كلمة المرور.',
  ),
  'errors.password_change_required.detail': text(
    'Choisissez un nouveau mot de passe avant de continuer.',
    'Choose a new password before going on.',
    'اختر كلمة مرور جديدة قبل المتابعة.',
  ),
  'errors.password_reset_link_invalid.detail': text(
    "Ce lien n'est plus valable. Demandez-en un nouveau.",
    'This link is no longer valid. Request a new one.',
    'لم يعد هذا الرابط صالحًا. اطلب رابطًا جديدًا.',
  ),
  'errors.payment_handling_required.detail': text(
    'Indiquez ce que deviennent les paiements déjà reçus.',
    'Say what happens to the payments already received.',
    'حدّد مصير الدفعات المستلمة.',
  ),
  'errors.permission_denied.detail': text(
    'Votre rôle ne permet pas cette action.',
    'Your role does not allow this.',
    'دورك لا يسمح بهذا الإجراء.',
  ),
  'errors.phone_already_registered.detail': text(
    'Ce numéro a déjà un compte.',
    'This number already has an account.',
    'هذا الرقم لديه حساب بالفعل.',
  ),
  'errors.phone_already_used.detail': text(
    'Ce numéro est déjà utilisé par un autre client.',
    'This number is already used by another customer.',
    'هذا الرقم مستعمل من طرف زبون آخر.',
  ),
  'errors.phone_in_use.detail': text(
    'Ce numéro est déjà utilisé par un autre compte.',
    'This number is already used by another account.',
    'هذا الرقم مستعمل في حساب آخر.',
  ),
  'errors.phone_taken.detail': text(
    'Ce numéro est déjà utilisé par un autre client.',
    'This number is already used by another customer.',
    'هذا الرقم مستعمل من طرف زبون آخر.',
  ),
  'errors.phones_single_primary.detail': text(
    'Un seul numéro peut être le numéro principal.',
    'Only one number can be the main number.',
    'رقم واحد فقط يمكن أن يكون الرقم الرئيسي.',
  ),
  'errors.pin_invalid.detail': text(
    'Ce code PIN est incorrect. Réessayez.',
    'This PIN is wrong. Please try again.',
    'رمز PIN هذا غير صحيح. حاول مرة أخرى.',
  ),
  'errors.pin_locked.detail': text(
    "Trop d'essais. Attendez, ou connectez-vous avec votre mot de passe.",
    'Too many attempts. Wait, or sign in with your password.',
    'محاولات كثيرة. انتظر أو سجّل الدخول بكلمة المرور.',
  ),
  'errors.price_not_available.detail': text(
    "Cette pièce n'a pas de prix pour ce tarif.",
    'This part has no price in this tier.',
    'لا يوجد سعر لهذه القطعة في هذه الفئة السعرية.',
  ),
  'errors.price_permission_required.detail': text(
    'Votre rôle ne permet pas de changer les prix.',
    'Your role does not allow changing prices.',
    'دورك لا يسمح بتغيير الأسعار.',
  ),
  'errors.price_required.detail': text(
    'Saisissez le prix avant de continuer.',
    'Enter the price before going on.',
    'أدخل السعر قبل المتابعة.',
  ),
  'errors.print_failed': text(
    "L'impression a échoué. Vérifiez l'imprimante puis réessayez.",
    'Printing failed. Check the printer and try again.',
    'فشلت الطباعة. تحقق من الطابعة ثم حاول مرة أخرى.',
  ),
  'errors.purge_not_allowed.detail': text(
    'Ces données ne peuvent pas encore être effacées.',
    'This data cannot be erased yet.',
    'لا يمكن مسح هذه البيانات بعد.',
  ),
  'errors.quote_already_decided.detail': text(
    'Le client a déjà accepté ou refusé ce devis.',
    'The customer has already accepted or refused this quote.',
    'سبق أن قبل الزبون هذا العرض أو رفضه.',
  ),
  'errors.quote_expired.detail': text(
    "Le devis a expiré : prolongez-le d'abord.",
    'The quote has expired: extend it first.',
    'انتهت صلاحية العرض: مدِّده أولًا.',
  ),
  'errors.quote_invalid_transition.detail': text(
    'Ce devis ne permet pas cette action dans son état actuel.',
    'This quote does not allow this in its current state.',
    'لا يسمح هذا العرض بهذا الإجراء في حالته الحالية.',
  ),
  'errors.quote_partly_converted.detail': text(
    'Une partie de ce devis est déjà convertie : il ne peut plus être annulé.',
    'Part of this quote is already converted: it can no longer be cancelled.',
    'تم تحويل جزء من هذا العرض: لم يعد بالإمكان إلغاؤه.',
  ),
  'errors.quote_read_only.detail': text(
    "Ce devis n'est plus modifiable.",
    'This quote can no longer be edited.',
    'لم يعد هذا العرض قابلًا للتعديل.',
  ),
  'errors.quotes_disabled.detail': text(
    'Les devis sont désactivés dans les paramètres.',
    'Quotes are turned off in the settings.',
    'عروض الأسعار معطّلة في الإعدادات.',
  ),
  'errors.read_only': text(
    'Cet élément est en lecture seule.',
    'This item is read only.',
    'هذا العنصر للقراءة فقط.',
  ),
  'errors.reference_reservation_limit.detail': text(
    'Cet appareil a déjà réservé assez de références. Synchronisez puis réessayez.',
    'This device has already reserved enough references. Sync and try again.',
    'حجز هذا الجهاز ما يكفي من المراجع. زامن ثم حاول مرة أخرى.',
  ),
  'errors.refund_exceeds_paid.detail': text(
    'Le remboursement dépasse le montant payé.',
    'The refund is higher than the amount paid.',
    'مبلغ الاسترجاع أكبر من المبلغ المدفوع.',
  ),
  'errors.refund_exceeds_refundable.detail': text(
    'Le remboursement dépasse le montant remboursable.',
    'The refund is higher than what can be refunded.',
    'مبلغ الاسترجاع أكبر من المبلغ القابل للاسترجاع.',
  ),
  'errors.reopen_invalid.detail': text(
    'Cette réparation ne peut pas être rouverte dans son état actuel.',
    'This repair cannot be reopened in its current state.',
    'لا يمكن إعادة فتح هذا الإصلاح في حالته الحالية.',
  ),
  'errors.requote_invalid.detail': text(
    'Cette réparation ne peut pas recevoir un nouveau devis dans son état actuel.',
    'This repair cannot be quoted again in its current state.',
    'لا يمكن إعادة تسعير هذا الإصلاح في حالته الحالية.',
  ),
  'errors.role_in_use.detail': text(
    "Des membres ont encore ce rôle. Choisissez d'abord celui qui le remplace.",
    'Members still have this role. Choose the one that replaces it first.',
    'لا يزال هذا الدور مسندًا إلى أعضاء. اختر أولًا الدور البديل.',
  ),
  'errors.sale_already_voided.detail': text(
    'Cette vente est déjà annulée.',
    'This sale is already voided.',
    'هذا البيع ملغى مسبقًا.',
  ),
  'errors.sale_fully_paid.detail': text(
    'Cette vente est entièrement réglée.',
    'This sale is fully paid.',
    'هذا البيع مدفوع بالكامل.',
  ),
  'errors.sale_void_window_closed.detail': text(
    "Cette vente n'est plus annulable : seules les ventes du jour le sont.",
    "This sale can no longer be voided: only today's sales can.",
    'لم يعد بالإمكان إلغاء هذا البيع: لا تُلغى إلا مبيعات اليوم.',
  ),
  'errors.sales_disabled.detail': text(
    'Les ventes au comptoir sont désactivées dans les paramètres.',
    'Counter sales are turned off in the settings.',
    'البيع المباشر معطّل في الإعدادات.',
  ),
  'errors.seller_data_purged.detail': text(
    'Les données de ce vendeur ont été effacées.',
    "This seller's data has been erased.",
    'تم مسح بيانات هذا البائع.',
  ),
  'errors.session_locked.detail': text(
    "Déverrouillez l'application pour continuer.",
    'Unlock the app to go on.',
    'ألغِ قفل التطبيق للمتابعة.',
  ),
  'errors.session_not_lockable.detail': text(
    'Cette session ne peut pas être verrouillée.',
    'This session cannot be locked.',
    'لا يمكن قفل هذه الجلسة.',
  ),
  'errors.shop_deletion_owner_only.detail': text(
    "Seul le propriétaire peut supprimer l'atelier.",
    'Only the owner can delete the shop.',
    'وحده المالك يمكنه حذف الورشة.',
  ),
  'errors.sku_already_used.detail': text(
    'Cette référence est déjà utilisée par une autre pièce.',
    'This SKU is already used by another part.',
    'هذا المرجع مستعمل لقطعة أخرى.',
  ),
  'errors.stale_status.detail': text(
    'Le statut a changé entre-temps. Vérifiez-le avant de continuer.',
    'The status has changed meanwhile. Check it before you go on.',
    'تغيّرت الحالة في هذه الأثناء. تحقّق منها قبل المتابعة.',
  ),
  'errors.status_not_updatable.detail': text(
    'Le statut ne se modifie pas directement : utilisez les actions de la réparation.',
    'The status cannot be edited directly: use the actions of the repair.',
    'لا تُعدَّل الحالة مباشرة: استعمل إجراءات الإصلاح.',
  ),
  'errors.stock_adjustment_no_change.detail': text(
    'La quantité saisie est déjà celle du stock.',
    'The quantity entered is already the one in stock.',
    'الكمية المُدخلة هي نفسها الموجودة في المخزون.',
  ),
  'errors.supplier_in_use.detail': text(
    'Ce fournisseur est encore utilisé : il ne peut pas être supprimé.',
    'This supplier is still in use and cannot be deleted.',
    'لا يزال هذا المورد مستعملًا: لا يمكن حذفه.',
  ),
  'errors.sync_batch_too_large.detail': text(
    'Trop de modifications ont été envoyées à la fois.',
    'Too many changes were sent at once.',
    'أُرسلت تعديلات كثيرة دفعة واحدة.',
  ),
  'errors.sync_busy.detail': text(
    'Une synchronisation est déjà en cours. Réessayez dans quelques instants.',
    'A sync is already in progress. Try again in a moment.',
    'هناك مزامنة جارية. أعد المحاولة بعد لحظات.',
  ),
  'errors.sync_dependency_rejected.detail': text(
    "Cette modification dépend d'une autre, qui a été refusée.",
    'This change depends on another one that was refused.',
    'يعتمد هذا التعديل على تعديل آخر تم رفضه.',
  ),
  'errors.sync_entity_unknown.detail': text(
    "Le serveur ne connaît pas ce type d'élément. Mettez l'application à jour.",
    'The server does not know this kind of item. Update the app.',
    'لا يعرف الخادم هذا النوع من العناصر. حدّث التطبيق.',
  ),
  'errors.sync_field_not_writable.detail': text(
    'Un champ de cette modification ne peut pas être changé depuis cet appareil.',
    'A field of this change cannot be edited from this device.',
    'لا يمكن تعديل أحد حقول هذا التعديل من هذا الجهاز.',
  ),
  'errors.sync_group_failed.detail': text(
    "Une modification du même groupe a été refusée : aucune n'a été appliquée.",
    'A change of the same group was refused: none was applied.',
    'رُفض تعديل من المجموعة نفسها: لم يُطبَّق أي منها.',
  ),
  'errors.sync_op_unsupported.detail': text(
    "Le serveur n'accepte pas cette opération pour ce type d'élément.",
    'The server does not accept this operation for this kind of item.',
    'لا يقبل الخادم هذه العملية لهذا النوع من العناصر.',
  ),
  'errors.template_too_long.detail': text(
    'Ce modèle de message est trop long. Raccourcissez-le.',
    'This message template is too long. Shorten it.',
    'قالب الرسالة هذا طويل جدًا. اختصره.',
  ),
  'errors.tenant_context_already_set.detail': text(
    'Un atelier est déjà ouvert dans cette session.',
    'A shop is already open in this session.',
    'توجد ورشة مفتوحة في هذه الجلسة.',
  ),
  'errors.tenant_not_resolved.detail': text(
    "L'atelier de cette session est introuvable. Reconnectez-vous.",
    'The shop of this session was not found. Please sign in again.',
    'تعذّر العثور على ورشة هذه الجلسة. سجّل الدخول من جديد.',
  ),
  'errors.tenant_selection_invalid.detail': text(
    "Ce choix d'atelier n'est plus valable. Reconnectez-vous.",
    'This choice of shop is no longer valid. Please sign in again.',
    'لم يعد اختيار الورشة هذا صالحًا. سجّل الدخول من جديد.',
  ),
  'errors.too_many_attempts.detail': text(
    "Trop d'essais. Réessayez plus tard.",
    'Too many attempts. Try again later.',
    'محاولات كثيرة. حاول لاحقًا.',
  ),
  'errors.transition_requires_input.detail': text(
    'Complétez les informations demandées pour changer le statut.',
    'Fill in what is asked to change the status.',
    'أكمل المعلومات المطلوبة لتغيير الحالة.',
  ),
  'errors.two_factor_already_enabled.detail': text(
    'La double authentification est déjà activée.',
    'Two-factor authentication is already turned on.',
    'المصادقة الثنائية مفعّلة مسبقًا.',
  ),
  'errors.two_factor_invalid.detail': text(
    "Ce code est incorrect. Vérifiez-le dans votre application d'authentification.",
    'This code is wrong. Check it in your authenticator app.',
    'هذا الرمز غير صحيح. تحقق منه في تطبيق المصادقة.',
  ),
  'errors.two_factor_not_enabled.detail': text(
    "La double authentification n'est pas activée.",
    'Two-factor authentication is not turned on.',
    'المصادقة الثنائية غير مفعّلة.',
  ),
  'errors.two_factor_required_by_shop.detail': text(
    'Votre atelier exige la double authentification : elle ne peut pas être désactivée.',
    'Your shop requires two-factor authentication: it cannot be turned off.',
    'تشترط ورشتك المصادقة الثنائية: لا يمكن تعطيلها.',
  ),
  'errors.two_factor_required_setup.detail': text(
    'Activez la double authentification avant de continuer.',
    'Turn on two-factor authentication before going on.',
    'فعّل المصادقة الثنائية قبل المتابعة.',
  ),
  'errors.unknown_variable.detail': text(
    'Ce modèle contient une variable inconnue : {name}.',
    'This template has an unknown variable: {name}.',
    'يحتوي هذا القالب على متغيّر غير معروف: {name}.',
  ),
  'errors.upload_too_large': text(
    'Ce fichier est trop volumineux.',
    'This file is too large.',
    'هذا الملف كبير جدًا.',
  ),
  'errors.upload_type': text(
    "Ce type de fichier n'est pas accepté.",
    'This file type is not accepted.',
    'نوع الملف هذا غير مقبول.',
  ),
  'errors.used_device_seized.detail': text(
    'Cet appareil a été saisi : il ne peut plus être vendu.',
    'This device was seized and can no longer be sold.',
    'هذا الجهاز محجوز لدى السلطات: لم يعد بالإمكان بيعه.',
  ),
  'errors.used_devices_disabled.detail': text(
    "Le rachat d'appareils d'occasion est désactivé dans les paramètres.",
    'Used-device buyback is turned off in the settings.',
    'شراء الأجهزة المستعملة معطّل في الإعدادات.',
  ),
  'errors.user_inactive.detail': text(
    "Ce compte est désactivé. Demandez au propriétaire de l'atelier.",
    "This account is inactive. Ask the shop's owner.",
    'هذا الحساب معطّل. اسأل مالك الورشة.',
  ),
  'errors.variable_not_available.detail': text(
    "La variable {name} n'est pas disponible pour ce message.",
    'The variable {name} is not available in this message.',
    'المتغيّر {name} غير متاح لهذه الرسالة.',
  ),
  'errors.verification_token_invalid.detail': text(
    'Cette vérification a expiré. Recommencez.',
    'This verification has expired. Start again.',
    'انتهت صلاحية هذا التحقق. ابدأ من جديد.',
  ),
  'errors.version_conflict.detail': text(
    'Cet élément a été modifié ailleurs. Vérifiez-le, puis réessayez.',
    'This item was changed elsewhere. Check it, then try again.',
    'تم تعديل هذا العنصر في مكان آخر. تحقّق منه ثم حاول مرة أخرى.',
  ),
  'errors.waiting_parts_details_required.detail': text(
    'Indiquez les pièces attendues.',
    'Say which parts the repair is waiting for.',
    'حدّد القطع المنتظرة.',
  ),
  'errors.webhook_payload_invalid.detail': text(
    'La notification reçue est illisible.',
    'The notification received cannot be read.',
    'تعذّرت قراءة الإشعار المستلم.',
  ),
  'errors.webhook_signature_invalid.detail': text(
    'La signature de la notification reçue est incorrecte.',
    'The signature of the notification received is wrong.',
    'توقيع الإشعار المستلم غير صحيح.',
  ),
  'errors.write_off_not_allowed.detail': text(
    'Cette dette ne peut pas être passée en perte.',
    'This debt cannot be written off.',
    'لا يمكن شطب هذا الدين.',
  ),
};
