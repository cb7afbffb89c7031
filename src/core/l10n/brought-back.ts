import { text } from './text.ts';

/** What to do with goods that a customer brings back once their sale can no longer be voided. */
export const broughtBackLater = text(
  "Si la vente ne peut plus être annulée, remettez la marchandise en stock par un ajustement et notez l'argent rendu comme dépense.",
  'If the sale can no longer be voided, adjust the stock for the goods and record the money returned as an expense.',
  'إذا لم يعد بالإمكان إلغاء البيع، فأرجع السلعة إلى المخزون بتعديل وسجّل المبلغ المُرجَع كمصروف.',
);
