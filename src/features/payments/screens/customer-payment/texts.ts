/*
 * Holds the French, English and Arabic wording for taking a payment from a customer and for
 * choosing which debts it goes to. The arguments of `text` follow that order of languages.
 */
import { text } from '#core/l10n/text.ts';

export const takeCustomerPayment = text(
  'Encaisser pour le client',
  'Take a customer payment',
  'تحصيل دفعة من الزبون',
);
export const allocateTo = text('Affecter à', 'Allocate to', 'تخصيص إلى');
export const oldestFirst = text(
  "Les réparations les plus anciennes d'abord",
  'Oldest repairs first',
  'الإصلاحات الأقدم أولًا',
);
export const oneRepair = text('Une réparation', 'One repair', 'إصلاح محدد');
/**
 * The names in braces are filled in by the caller, so they must be spelled alike in the three
 * languages; their place in the sentence may differ.
 */
export const dueOn = text(
  '{reference} · reste {amount}',
  '{reference} · {amount} due',
  '{reference} · الباقي {amount}',
);
export const restIsCredit = text(
  'Ce qui dépasse les dettes reste en avoir client.',
  'Anything above the debts stays as customer credit.',
  'ما يزيد عن الديون يبقى رصيدًا للزبون.',
);
export const restOfOneIsCredit = text(
  'Ce qui dépasse le reste de cette réparation reste en avoir client.',
  'Anything above the balance of this repair stays as customer credit.',
  'ما يزيد عن باقي هذا الإصلاح يبقى رصيدًا للزبون.',
);
export const allIsCredit = text(
  'Aucune dette : tout le paiement reste en avoir client.',
  'No debt: the whole payment stays as customer credit.',
  'لا يوجد دَين: تبقى الدفعة كاملة رصيدًا للزبون.',
);
