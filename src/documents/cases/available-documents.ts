import type { DocumentType } from '#core/codes/printing.ts';
import {
  billedDevices,
  currentDevices,
  type DevicesOf,
  type DocumentedDevice,
  quotedDevices,
} from './case-documents-data.ts';

type Device = Pick<DocumentedDevice, 'cycle' | 'decision' | 'billableAmount' | 'warrantyUntil'>;

interface Repair extends DevicesOf<Device> {
  readonly payments: readonly unknown[];
}

/** The documents that a repair has now, in the order of its print menu. */
export function availableCaseDocumentKinds(data: Repair): DocumentType[] {
  const current = currentDevices(data);
  const kinds: readonly (readonly [boolean, readonly DocumentType[]])[] = [
    [current.length > 0, ['intake_receipt', 'item_label', 'workshop_card']],
    [quotedDevices(data).length > 0, ['quote']],
    [billedDevices(data).length > 0, ['invoice', 'delivery_note']],
    [data.payments.length > 0, ['payment_receipt']],
    [current.some(({ warrantyUntil }) => warrantyUntil), ['warranty_card']],
  ];
  return kinds.flatMap(([isThere, types]) => (isThere ? types : []));
}
