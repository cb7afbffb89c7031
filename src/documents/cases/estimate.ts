/*
 * Turns an estimated price and a deposit into up to three money rows, depending on what the shop
 * shows on its documents. The caller works out the deposit beforehand.
 */
import { text } from '#core/l10n/text.ts';
import { docBlocks, docFigure } from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import type { DocumentPage } from '../print-document.ts';
import type { CaseDocumentsData } from './case-documents-data.ts';

const estimatedPrice = text('Prix estimé', 'Estimated price', 'السعر التقديري');
const depositPaid = text('Acompte versé', 'Deposit paid', 'العربون المدفوع');
const estimatedBalance = text('Reste estimé', 'Estimated balance', 'المبلغ المتبقي التقديري');

/** The estimated price, the deposit, and what would be left to pay. Only if the shop shows both. */
export function estimateRows(
  { estimatedPrice: price, currency }: Pick<CaseDocumentsData, 'estimatedPrice' | 'currency'>,
  deposit: number,
  { t, shows }: DocumentPage,
): DocBlock[] {
  const money = (amount: number) => t.money(amount, currency);
  const showsPrice = shows('estimated_price');
  const showsDeposit = shows('deposit');
  // Null means that there is no estimate, so a price of 0 still gets its row, while a deposit of 0
  // does not. The balance stops at zero: a price of 5000 with a deposit of 6000 leaves 0, not
  // -1000.
  return docBlocks(
    showsPrice && price !== null && docFigure(t.join(estimatedPrice), money(price), { style: 'bold' }),
    showsDeposit && deposit > 0 && docFigure(t.join(depositPaid), money(deposit), { style: 'bold' }),
    showsPrice &&
      showsDeposit &&
      price !== null &&
      docFigure(t.join(estimatedBalance), money(Math.max(0, price - deposit)), { style: 'title' }),
  );
}
