/*
 * Builds the middle part of a payment receipt from an amount in centimes. The sign of the amount
 * chooses the heading, and the figure below it is printed without the sign, so -250000 reads as a
 * refund of 250000.
 */
import { text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import { docBlocks, docFigure, docText } from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import type { DocumentPage } from '../print-document.ts';
import * as texts from '../texts.ts';

interface Received {
  readonly amount: number;
  /**
   * Comes on top of amount and is not contained in it: 250000 with a duty of 2500 gives a
   * collected total of 252500.
   */
  readonly stampDutyAmount: number;
  readonly currency: Currency;
}

const amountRefunded = text('MONTANT REMBOURSÉ', 'AMOUNT REFUNDED', 'المبلغ المسترجع');

/** The main part of a payment receipt: the amount in large, the method, and stamp duty if any. */
export function amountReceivedBlocks(
  { t }: DocumentPage,
  { amount, stampDutyAmount: stampDuty, currency }: Received,
  paidHow: string,
): DocBlock[] {
  const money = (centimes: number) => t.money(centimes, currency);
  return docBlocks(
    docText(t.join(amount < 0 ? amountRefunded : texts.amountReceived), { align: 'center' }),
    docText(money(Math.abs(amount)), { style: 'huge', align: 'center', ltr: true }),
    paidHow && docText(paidHow, { align: 'center' }),
    stampDuty > 0 && [
      docFigure(t.join(texts.stampDuty), money(stampDuty)),
      docFigure(t.join(texts.totalCollected), money(amount + stampDuty)),
    ],
  );
}
