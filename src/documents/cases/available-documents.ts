import type { DocumentType } from '#core/codes/printing.ts';
import type { CaseDocument } from '../document-kinds.ts';
import {
  billedDevices,
  currentDevices,
  type DevicesOf,
  type DocumentedDevice,
  type DocumentedPayment,
  isGoingBack,
  quotedDevices,
  receiptedPayments,
} from './case-documents-data.ts';

type Device = Pick<DocumentedDevice, 'cycle' | 'decision' | 'billableAmount' | 'warrantyUntil'> & {
  readonly offer: unknown;
};

interface Repair extends DevicesOf<Device> {
  readonly payments: readonly DocumentedPayment[];
}

/** The documents that can be printed for a repair now, in the order of the print menu. */
export function availableCaseDocumentKinds(data: Repair): DocumentType[] {
  const current = currentDevices(data);
  const quoted = quotedDevices(data);
  // A quote needs a price for every device, or the customer would sign something incomplete.
  const hasQuote = quoted.length > 0 && quoted.every(({ offer }) => offer !== undefined);
  const isThere: Readonly<Record<CaseDocument, boolean>> = {
    intake_receipt: current.length > 0,
    item_label: current.length > 0,
    workshop_card: current.length > 0,
    quote: hasQuote,
    invoice: billedDevices(data).length > 0,
    delivery_note: current.some(isGoingBack),
    payment_receipt: receiptedPayments(data.payments).length > 0,
    warranty_card: current.some(({ warrantyUntil }) => warrantyUntil),
  };
  return (Object.keys(isThere) as CaseDocument[]).filter((type) => isThere[type]);
}
