import type { Container } from '#core/providers/index.ts';
import { loadSaleReceipt } from '#documents/sales/load-sale-receipt.ts';
import { buildSaleReceiptDocument } from '#documents/sales/sale-receipt.ts';
import { countedPaper } from '../data/counted-paper.ts';
import type { PrintSubject } from '../data/print-subject.ts';
import { printAutomatically } from './print-automatically.ts';
import { showPrintDialog } from './print-dialog/print-dialog.tsx';

/** Opens the print dialog for the receipt of a sale. Returns whether there is a receipt. */
export async function printSale(container: Container, saleId: string): Promise<boolean> {
  const receipt = await saleReceipt(container, saleId);
  if (receipt) await showPrintDialog(container, receipt);
  return receipt !== undefined;
}

/** Prints the receipt after a sale, if that is set to be automatic. Do not wait for it. */
export function printAfterSale(container: Container, saleId: string): Promise<void> {
  return printAutomatically(container, 'sale', () => saleReceipt(container, saleId));
}

/** The receipt of a sale. Undefined if the sale has no lines. */
export async function saleReceipt(container: Container, saleId: string): Promise<PrintSubject | undefined> {
  const sale = await loadSaleReceipt(container, saleId);
  if (!sale || sale.lines.length === 0) return undefined;
  return countedPaper(container, saleId, {
    type: 'sale_receipt',
    write: (options) => buildSaleReceiptDocument(sale, options),
  });
}
