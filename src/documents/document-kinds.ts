import type { DocumentType } from '#core/codes/printing.ts';
import type { DocumentSize } from './paper-sizes.ts';

interface DocumentKind {
  /** The shop's settings for this document are named `documents.<section>.…`. */
  readonly section: string;
  /** The first size is the default. */
  readonly sizes: readonly DocumentSize[];
  /**
   * The name under which the prints of a repair's document are counted, by the app and the server. Other documents are
   * only counted on the device that printed them.
   */
  readonly printKey?: string;
}

const kinds = {
  item_label: { section: 'label', sizes: ['50x25', '40x30', '62x38', '40x20', 'custom'], printKey: 'labels' },
  intake_receipt: { section: 'receipt', sizes: ['80mm', '58mm', 'a5', 'a4'], printKey: 'receipt' },
  quote: { section: 'quote', sizes: ['a4', 'a5', '80mm'], printKey: 'quote' },
  invoice: { section: 'invoice', sizes: ['a4', 'a5', '80mm'], printKey: 'invoice' },
  delivery_note: { section: 'invoice', sizes: ['a4', 'a5', '80mm'], printKey: 'delivery_note' },
  payment_receipt: { section: 'payment_receipt', sizes: ['80mm', '58mm', 'a5'], printKey: 'payment_receipt' },
  warranty_card: { section: 'warranty_card', sizes: ['a6', '80mm', 'a5'], printKey: 'warranty' },
  customer_statement: { section: 'statement', sizes: [] },
  z_report: { section: 'z_report', sizes: ['80mm', '58mm', 'a4'] },
  part_label: { section: 'part_label', sizes: ['40x30', '50x25', '40x20', 'custom'] },
  workshop_card: {
    section: 'workshop_card',
    sizes: ['80mm', '58mm', 'a5', 'a4'],
    printKey: 'workshop_card',
  },
  sale_receipt: { section: 'sale_receipt', sizes: ['80mm', '58mm', 'a5', 'a4'] },
  used_device_purchase_slip: {
    section: 'used_device_purchase_slip',
    sizes: ['a5', 'a4', '80mm', '58mm'],
  },
  customer_payment_receipt: { section: 'payment_receipt', sizes: ['80mm', 'a4'] },
  test_page: { section: 'test_page', sizes: [] },
} as const satisfies Readonly<Record<DocumentType, DocumentKind>>;

export const documentKinds: Readonly<Record<DocumentType, DocumentKind>> = kinds;

/** The documents of a repair, whose prints are counted with the repair. */
export type CaseDocument = {
  [Type in DocumentType]: (typeof kinds)[Type] extends { printKey: string } ? Type : never;
}[DocumentType];

export type PrintKey = (typeof kinds)[CaseDocument]['printKey'];

/** The documents for which a printer can be chosen, in the order of the settings page. */
export const routableDocuments = [
  'item_label',
  'intake_receipt',
  'workshop_card',
  'quote',
  'invoice',
  'delivery_note',
  'payment_receipt',
  'warranty_card',
  'sale_receipt',
  'used_device_purchase_slip',
  'z_report',
  'part_label',
] as const satisfies readonly DocumentType[];

/** The documents that are printed automatically after an action. */
export const automaticDocuments = {
  intake: ['item_label', 'intake_receipt', 'workshop_card'],
  handover: ['invoice', 'delivery_note', 'warranty_card'],
  payment: ['payment_receipt'],
  sale: ['sale_receipt'],
  used_device_purchase: ['used_device_purchase_slip'],
  cash_close: ['z_report'],
} as const satisfies Record<string, readonly DocumentType[]>;

export type AutoPrintTrigger = keyof typeof automaticDocuments;
