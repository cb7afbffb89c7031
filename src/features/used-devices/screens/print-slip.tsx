import { useMemo, useState } from 'react';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { loadPurchaseSlip } from '#documents/used-devices/load-purchase-slip.ts';
import {
  buildPurchaseSlipDocument,
  hasSellerSection,
  type PurchaseSlipData,
} from '#documents/used-devices/purchase-slip.ts';
import { countedPaper, type PrintSubject } from '#features/printing/data/index.ts';
import { PrintDialog, printAutomatically, showPrintModal } from '#features/printing/index.ts';

const bothCopies = text(
  'Imprimer les deux exemplaires (atelier et vendeur)',
  'Print both copies (workshop and seller)',
  'طباعة النسختين (الورشة والبائع)',
);

/** Offers to print or send the slip of a purchase. */
export async function printSlip(container: Container, { id }: { readonly id: string }): Promise<void> {
  const slip = await loadPurchaseSlip(container, id);
  if (slip) await showPrintModal(container, <SlipDialog slip={slip} />);
}

/** Prints the slip after a purchase, if the shop has chosen to print it automatically. */
export function printAfterPurchase(container: Container, usedDeviceId: string): Promise<void> {
  return printAutomatically(container, 'used_device_purchase', async () => {
    const slip = await loadPurchaseSlip(container, usedDeviceId);
    return slip && hasSellerSection(slip) ? subjectOf(container, slip, true) : undefined;
  });
}

function SlipDialog({ slip }: { slip: PurchaseSlipData }) {
  const t = useText();
  const container = useContainer();
  const [both, setBoth] = useState(true);
  const subject = useMemo(() => subjectOf(container, slip, both), [container, slip, both]);
  return (
    <PrintDialog
      subject={subject}
      header={<p>{isolate(slip.reference)}</p>}
      options={<Switch label={t(bothCopies)} checked={both} onChange={setBoth} testId="purchase-slip-both" />}
    />
  );
}

/** With `both`, one copy for the shop and one for the seller. */
function subjectOf(container: Container, slip: PurchaseSlipData, both: boolean): PrintSubject {
  return countedPaper(container, slip.id, {
    type: 'used_device_purchase_slip',
    write: (options) => buildPurchaseSlipDocument(slip, options),
    writeCopies: both
      ? (options) =>
          (['shop', 'seller'] as const).map((copy) => buildPurchaseSlipDocument(slip, { ...options, copy }))
      : undefined,
  });
}
