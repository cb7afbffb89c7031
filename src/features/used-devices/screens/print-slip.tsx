/*
 * Prints the slip of a purchase, either on request through a dialog or by itself after buying.
 * Both ways load the slip first and wrap it with `paperOf`, which knows how to write one document
 * or a pair of copies. The dialog adds a switch between the two; the automatic way hands over the
 * paper as it is.
 */
import { useMemo, useState } from 'react';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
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
  // With no slip to load, nothing opens and the member gets no message from here.
  if (!slip) return;
  const paper = await paperOf(container, slip);
  await showPrintModal(container, <SlipDialog slip={slip} paper={paper} />);
}

/** Prints the slip after a purchase, if the shop has chosen to print it automatically. */
export function printAfterPurchase(container: Container, usedDeviceId: string): Promise<void> {
  // The slip is loaded inside the callback, so that work is left to `printAutomatically` to start.
  return printAutomatically(container, 'used_device_purchase', async () => {
    const slip = await loadPurchaseSlip(container, usedDeviceId);
    // A slip without its seller section is not handed over for automatic printing; the callback
    // then gives no paper.
    return slip && hasSellerSection(slip) ? paperOf(container, slip) : undefined;
  });
}

function SlipDialog({ slip, paper }: { slip: PurchaseSlipData; paper: PrintSubject }) {
  const t = useText();
  const [both, setBoth] = useState(true);
  // Taking `writeCopies` away leaves only `write`, which builds a single document. The original
  // `paper` is not changed, so switching back restores both copies.
  const subject = useMemo(() => (both ? paper : { ...paper, writeCopies: undefined }), [paper, both]);
  return (
    <PrintDialog
      subject={subject}
      header={<p>{isolate(slip.reference)}</p>}
      options={<Switch label={t(bothCopies)} checked={both} onChange={setBoth} testId="purchase-slip-both" />}
    />
  );
}

/** One copy for the shop and one for the seller. */
function paperOf(container: Container, slip: PurchaseSlipData): Promise<PrintSubject> {
  return countedPaper(container, slip.id, {
    type: 'used_device_purchase_slip',
    // No `copy` is set here, unlike in `writeCopies`, where the shop's copy comes first and the
    // seller's second.
    write: (options) => buildPurchaseSlipDocument(slip, options),
    writeCopies: (options) =>
      (['shop', 'seller'] as const).map((copy) => buildPurchaseSlipDocument(slip, { ...options, copy })),
  });
}
