/*
 * Shows real kinds of documents, built from sample data, in the sizes and languages that they can
 * be printed in. A table pairs each document type with its sizes and a builder, and `Papers`
 * resolves the settings for each combination, builds the document and hands it to `Paper`.
 */
import type { DocumentType } from '#core/codes/printing.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { zReport } from '#documents/cash-register/z-report.ts';
import type { PrintDocument } from '#documents/document.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { customerPaymentReceipt } from '#documents/payments/customer-payment-receipt.ts';
import type { PrintOptions } from '#documents/print-document.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { buildQuoteDocument } from '#documents/quotes/quote-document.ts';
import { buildSaleReceiptDocument } from '#documents/sales/sale-receipt.ts';
import { someDrawer, somePayment, someQuote, someSale, someSlip } from '#documents/testing/some-papers.ts';
import { buildPurchaseSlipDocument } from '#documents/used-devices/purchase-slip.ts';
import { Paper } from './paper.tsx';

type Build = (options: Omit<PrintOptions, 'zone'>) => PrintDocument;

/**
 * The small functions even out the builders: the Z report takes only the settings, and the
 * purchase slip also needs to know whose copy it is.
 */
const papers: readonly (readonly [DocumentType, readonly DocumentSize[], Build])[] = [
  ['sale_receipt', ['80mm', '58mm', 'a5'], (options) => buildSaleReceiptDocument(someSale, options)],
  ['customer_payment_receipt', ['80mm'], (options) => customerPaymentReceipt(somePayment, options)],
  ['z_report', ['80mm', '58mm'], ({ settings }) => zReport(someDrawer, settings)],
  ['quote', ['80mm', 'a4'], (options) => buildQuoteDocument(someQuote, options)],
  [
    'used_device_purchase_slip',
    ['80mm', 'a5'],
    (options) => buildPurchaseSlipDocument(someSlip, { ...options, copy: 'seller' }),
  ],
];

export function Papers() {
  return papers.map(([type, sizes, build]) => (
    <Sample key={type} name={type}>
      {sizes.flatMap((size) =>
        (['fr', 'ar', 'fr_ar'] as const).map((language) => {
          // `size` comes after the spread so that it replaces the size in the resolved settings.
          // The sale receipt thus gives 3 sizes × 3 languages = 9 papers.
          const settings = { ...resolveDocumentPrintSettings({}, type, { language }), size };
          return <Paper key={size + language} printable={build({ settings, printCount: 0 })} />;
        }),
      )}
    </Sample>
  ));
}
