import type { Container } from '#core/providers/index.ts';
import { loadSaleReceipt } from '#documents/sales/load-sale-receipt.ts';
import { buildSaleReceiptDocument } from '#documents/sales/sale-receipt.ts';
import { countedPaper } from '../data/counted-paper.ts';
import type { PrintSubject } from '../data/print-subject.ts';
import { printAutomatically } from './print-automatically.ts';
import { showPrintDialog } from './print-dialog/print-dialog.tsx';

/** Offers the receipt of a sale to print or to send. Says whether there is one. */
export async function printSale(container: Container, saleId: string): Promise<boolean> {
  const receipt = await saleReceipt(container, saleId);
  if (receipt) await showPrintDialog(container, receipt);
  return receipt !== undefined;
}

/** Prints it where it comes out by itself after a sale. Nobody waits for it. */
export function printAfterSale(container: Container, saleId: string): Promise<void> {
  return printAutomatically(container, 'sale', () => saleReceipt(container, saleId));
}

/** The receipt of a sale; nothing where it has no lines. */
export async function saleReceipt(container: Container, saleId: string): Promise<PrintSubject | undefined> {
  const sale = await loadSaleReceipt(container, saleId);
  if (!sale || sale.lines.length === 0) return undefined;
  return countedPaper(container, saleId, {
    type: 'sale_receipt',
    write: (options) => buildSaleReceiptDocument(sale, options),
  });
}
