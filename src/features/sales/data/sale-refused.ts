import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';

const customerRequired = text(
  'Une vente à crédit doit être rattachée à un client.',
  'A sale on credit needs a customer.',
  'البيع بالدين يجب أن يُربط بزبون.',
);
const notEnoughStock = text(
  'Stock insuffisant : {part}. La vente sous zéro est désactivée.',
  'Not enough stock: {part}. Selling below zero is turned off.',
  'مخزون غير كافٍ: {part}. البيع تحت الصفر معطّل.',
);

/** Part of the sale is not paid, and without a customer nobody would owe it. */
export class SaleNeedsCustomer extends ExplainedError {
  override name = 'SaleNeedsCustomer';

  constructor() {
    super('SaleNeedsCustomer', customerRequired);
  }
}

/** The stock does not hold enough pieces, and this shop does not sell more than it has. */
export class NotEnoughStock extends ExplainedError {
  override name = 'NotEnoughStock';

  constructor(part: string) {
    super('NotEnoughStock', notEnoughStock, { part });
  }
}
