import type { DocumentType } from '#core/codes/printing.ts';
import { setting, type TenantSettings } from '#core/shop/tenant-settings.ts';
import { type AutoPrintTrigger, automaticDocuments } from '#documents/document-kinds.ts';
import type { PrintRoute } from './printers/print-routes.ts';

const labelsOnIntakeSetting = setting('documents.auto_print_labels_on_intake', true);
const receiptOnIntakeSetting = setting('documents.auto_print_receipt_on_intake', false);

/** The action after which a document can be printed automatically. Undefined if it has none. */
export function triggerOf(type: DocumentType): AutoPrintTrigger | undefined {
  const triggers = Object.keys(automaticDocuments) as AutoPrintTrigger[];
  return triggers.find((trigger) => (automaticDocuments[trigger] as readonly DocumentType[]).includes(type));
}

/** Whether a document is printed automatically. The device's own choice comes before the shop's setting. */
export function isAutomatic({ type, autoPrint }: PrintRoute, settings: TenantSettings): boolean {
  if (autoPrint !== undefined) return autoPrint;
  if (type === 'item_label') return labelsOnIntakeSetting.of(settings);
  if (type === 'intake_receipt') return receiptOnIntakeSetting.of(settings);
  return type === 'used_device_purchase_slip';
}
