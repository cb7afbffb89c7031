import type { DocumentType } from '#core/codes/printing.ts';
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
  const kinds: readonly (readonly [boolean, DocumentType])[] = [
    [current.length > 0, 'intake_receipt'],
    [current.length > 0, 'item_label'],
    [current.length > 0, 'workshop_card'],
    [hasQuote, 'quote'],
    [billedDevices(data).length > 0, 'invoice'],
    [current.some(isGoingBack), 'delivery_note'],
    [receiptedPayments(data.payments).length > 0, 'payment_receipt'],
    [current.some(({ warrantyUntil }) => warrantyUntil), 'warranty_card'],
  ];
  return kinds.flatMap(([isThere, type]) => (isThere ? type : []));
}
