import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/** In the order in which a repair passes them, and the board shows them. */
export const caseStatuses = codes(
  {
    pending: text('En attente', 'Pending', 'قيد الانتظار'),
    inspected: text('Inspecté', 'Inspected', 'تم الفحص'),
    quote_accepted: text('Devis accepté', 'Quote accepted', 'تم قبول السعر'),
    waiting_parts: text('En attente de pièces', 'Waiting for parts', 'في انتظار القطع'),
    in_progress: text('En cours', 'In progress', 'قيد الإصلاح'),
    completed: text('Terminé', 'Completed', 'تم الإصلاح'),
    ready_for_pickup: text('Prêt à récupérer', 'Ready for pickup', 'جاهز للاستلام'),
    quote_refused: text('Devis refusé', 'Quote refused', 'تم رفض السعر'),
    delivered: text('Livré', 'Delivered', 'تم التسليم'),
    returned_unrepaired: text('Rendu non réparé', 'Returned unrepaired', 'أُعيد دون إصلاح'),
    cancelled: text('Annulé', 'Cancelled', 'ملغى'),
  },
  'pending',
);

export type CaseStatus = CodeOf<typeof caseStatuses>;

/** Whether a repair is over, because its devices have left. A status that only a later version knows counts as open. */
export function isClosedStatus(status: string): boolean {
  return status === 'delivered' || status === 'returned_unrepaired' || status === 'cancelled';
}

/** In the order of the board. */
export const openStatuses = caseStatuses.all.filter((status) => !isClosedStatus(status));
export const closedStatuses = caseStatuses.all.filter(isClosedStatus);

export const casePriorities = codes(
  {
    normal: text('Normale', 'Normal', 'عادية'),
    urgent: text('Urgente', 'Urgent', 'عاجلة'),
  },
  'normal',
);

export type CasePriority = CodeOf<typeof casePriorities>;

/** The customer's answer to the price of one device. */
export const itemDecisions = codes(
  {
    pending: text('En attente de décision', 'Awaiting decision', 'في انتظار القرار'),
    accepted: text('Accepté', 'Accepted', 'مقبول'),
    refused: text('Refusé', 'Refused', 'مرفوض'),
    not_repairable: text('Irréparable', 'Not repairable', 'لا يمكن إصلاحه'),
  },
  'pending',
);

export type ItemDecision = CodeOf<typeof itemDecisions>;

/** Whether a device is returned unrepaired, so that only its diagnosis can be charged. */
export function isGivenUp(decision: ItemDecision): boolean {
  return decision === 'refused' || decision === 'not_repairable';
}

export const givenUpDecisions = itemDecisions.all.filter(isGivenUp);

export const caseFeeTypes = codes(
  {
    delivery: text('Livraison', 'Delivery', 'التوصيل'),
    other: text('Autre', 'Other', 'أخرى'),
  },
  'other',
);

export type CaseFeeType = CodeOf<typeof caseFeeTypes>;

/** Why a price was offered for a device. Only the first offer is `initial`. */
export const quoteReasons = codes(
  {
    initial: text('Devis initial', 'Initial quote', 'عرض السعر الأولي'),
    extra_part: text('Pièce supplémentaire', 'Extra part', 'قطعة إضافية'),
    hidden_fault: text('Panne cachée', 'Hidden fault', 'عطل خفي'),
    commercial_gesture: text('Geste commercial', 'Goodwill gesture', 'تخفيض تجاري'),
    other: text('Autre', 'Other', 'أخرى'),
  },
  'other',
);

export type QuoteReason = CodeOf<typeof quoteReasons>;

export const cancelReasons = codes({
  created_by_mistake: text('Créée par erreur', 'Created by mistake', 'أُنشئ بالخطأ'),
  customer_withdrew: text('Le client renonce', 'Customer withdrew', 'الزبون تراجع'),
  duplicate: text('Doublon', 'Duplicate', 'تكرار'),
  other: text('Autre', 'Other', 'أخرى'),
});

export type CancelReason = CodeOf<typeof cancelReasons>;

/** What becomes of the money that a cancelled repair has received. */
export const paymentHandlings = codes({
  refund: text('Rembourser maintenant', 'Refund now', 'ردّ المبلغ الآن'),
  keep_as_credit: text('Garder en avoir client', 'Keep as customer credit', 'الاحتفاظ كرصيد للزبون'),
});

export type PaymentHandling = CodeOf<typeof paymentHandlings>;

export const reopenReasons = codes({
  repair_failed: text('Réparation non réussie', 'Repair did not work', 'الإصلاح لم ينجح'),
  same_problem: text('Même panne revenue', 'Same fault came back', 'عاد نفس العطل'),
  related_problem: text('Panne liée', 'Related fault', 'عطل مرتبط'),
  other: text('Autre', 'Other', 'أخرى'),
});

export type ReopenReason = CodeOf<typeof reopenReasons>;

/** The identity document that was checked when the device was handed over. */
export const idCheckTypes = codes({
  national_id: text('Carte nationale', 'National ID', 'بطاقة التعريف الوطنية'),
  passport: text('Passeport', 'Passport', 'جواز السفر'),
  driving_licence: text('Permis de conduire', 'Driving licence', 'رخصة السياقة'),
  other: text('Autre pièce', 'Other document', 'وثيقة أخرى'),
});

export type IdCheckType = CodeOf<typeof idCheckTypes>;
