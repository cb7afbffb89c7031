/*
 * Prepares a statement for the print dialog, adding the customer's name, shop, time zone and
 * currency to the figures already loaded.
 */
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { customerStatement, type Statement } from '#documents/customers/customer-statement.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import { showPrintDialog } from '#features/printing/index.ts';

/** Offers to print or send the statement that is on the screen. */
export async function printStatement(
  container: Container,
  customerName: string,
  statement: Statement,
): Promise<void> {
  // Gathered in full before the dialog opens, because write below has to work from finished data.
  const data = {
    ...statement,
    customerName,
    shop: await container.load(documentShopProvider),
    zone: container.read(shopZoneProvider),
    currency: container.read(shopCurrencyProvider),
  };
  await showPrintDialog(container, {
    type: 'customer_statement',
    sizes: ['a4'],
    // Called with the print settings, so the same data can be laid out again for other settings.
    write: (settings) => customerStatement(data, settings),
  });
}
