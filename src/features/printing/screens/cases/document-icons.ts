/*
 * Gives each document type one icon path, with a plain document outline for the types that have no
 * entry of their own.
 */
import {
  mdiCardAccountDetailsOutline,
  mdiCashCheck,
  mdiFileDocumentOutline,
  mdiReceiptTextOutline,
  mdiShieldCheckOutline,
  mdiTagOutline,
} from '@mdi/js';
import { type DocumentType, documentTypes } from '#core/codes/printing.ts';

const own: Partial<Record<DocumentType, string>> = {
  intake_receipt: mdiReceiptTextOutline,
  item_label: mdiTagOutline,
  workshop_card: mdiCardAccountDetailsOutline,
  payment_receipt: mdiCashCheck,
  warranty_card: mdiShieldCheckOutline,
};

/**
 * The cast is needed because Object.fromEntries types its keys as plain strings; it relies on
 * documentTypes.all listing every type.
 */
export const documentIcons = Object.fromEntries(
  documentTypes.all.map((type) => [type, own[type] ?? mdiFileDocumentOutline]),
) as Readonly<Record<DocumentType, string>>;
