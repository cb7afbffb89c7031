import { text } from './text.ts';

/** Follows a sentence that tells to void a sale: what to do with goods that come back once that is over. */
export const broughtBackLater = text(
  "Si ce n'est plus possible, remettez la marchandise en stock par un ajustement et notez l'argent rendu comme dépense.",
  'If that is no longer possible, adjust the stock for the goods and record the money returned as an expense.',
  'إذا لم يعد ذلك ممكنًا، فأرجع السلعة إلى المخزون بتعديل وسجّل المبلغ المُرجَع كمصروف.',
);
