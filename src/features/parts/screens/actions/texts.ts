/*
 * Holds the question asked before hiding a part; `{quantity}` receives the already formatted
 * stock.
 */
import { text } from '#core/l10n/text.ts';

export const stillInStock = text(
  'Cette pièce a encore {quantity} en stock. La masquer quand même ?',
  'This part still has {quantity} in stock. Hide it anyway?',
  'لا يزال في المخزون {quantity} من هذه القطعة. هل تريد إخفاءها رغم ذلك؟',
);
