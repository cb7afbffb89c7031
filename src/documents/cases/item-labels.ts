/*
 * Gathers what the labels of one visit share, such as reference, phone and tracking link. Each
 * device then adds its own index and name. Reference and receipt time come from the current cycle,
 * so a reopened repair gets those of its present visit.
 */
import type { LabelBatch } from '../document.ts';
import { documentTexts } from '../document-texts.ts';
import type { DocumentPrintSettings } from '../print-settings.ts';
import { type CaseDocumentsData, currentDevices } from './case-documents-data.ts';
import { currentCycleOf, referenceIn } from './cycles.ts';
import { itemLabel } from './item-label.ts';

/** One label for each device of the current cycle. */
export function itemLabels(data: CaseDocumentsData, settings: DocumentPrintSettings): LabelBatch {
  const { customerName, customerPhone, shop, zone, trackingLink } = data;
  const cycle = currentCycleOf(data);
  const reference = referenceIn(cycle, data);
  const devices = currentDevices(data);
  const t = documentTexts({ ...settings, zone });
  // Two devices with indexes 1 and 3 give a labelCount of 3, so no itemIndex exceeds it; without
  // devices it is 0.
  const shared = {
    reference,
    customerPhone,
    receivedAt: cycle.openedAt,
    zone,
    trackingLink,
    labelCount: Math.max(devices.length, ...devices.map(({ itemIndex }) => itemIndex)),
    // `عبد القادر` is one name: its first half alone is not what anybody is called.
    customerFirstName: /^(عبد\s+)?\S*/.exec(customerName.trim())![0],
    shopName: shop.name,
    shopPhone: shop.phones[0],
  };
  const labels = devices.map(({ itemIndex, label: deviceLabel }) =>
    itemLabel({ ...shared, itemIndex, deviceLabel }, settings.size, settings, t),
  );
  return { labels, reference };
}
