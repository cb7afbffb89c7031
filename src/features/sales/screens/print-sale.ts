import type { Container } from '#core/providers/index.ts';
import { loadSaleReceipt } from '#documents/sales/load-sale-receipt.ts';
import { buildSaleReceiptDocument } from '#documents/sales/sale-receipt.ts';
import { type PrintSubject, printAutomatically, showPrintDialog } from '#features/printing/index.ts';

/** Offers the receipt of a sale to print or to send. */
export async function printSale(container: Container, saleId: string): Promise<void> {
  const receipt = await loadReceipt(container, saleId);
  if (receipt) await showPrintDialog(container, receipt);
}

/** Prints it where it comes out by itself after a sale. Nobody waits for it. */
export function printAfterSale(container: Container, saleId: string): Promise<void> {
  return printAutomatically(container, 'sale', () => loadReceipt(container, saleId));
}

async function loadReceipt(container: Container, saleId: string): Promise<PrintSubject | undefined> {
  const sale = await loadSaleReceipt(container, saleId);
  if (!sale) return undefined;
  return { type: 'sale_receipt', write: (settings) => buildSaleReceiptDocument(sale, { settings }) };
}
