import type { DocumentType } from '#core/codes/printing.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { buildDocument } from '#documents/cases/build-document.ts';
import { day, phone, repair, tablet } from '#documents/cases/sample-case.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { Paper } from './paper.tsx';

const closed = {
  ...repair,
  closedAt: day('2026-03-04'),
  invoiceNumber: 'FAC-000009',
  taxEnabled: true,
  balance: 450_000,
  devices: [phone, tablet],
  billedTotal: 650_000,
};

export function Receipts() {
  return <Papers types={['intake_receipt', 'workshop_card', 'payment_receipt']} sizes={['80mm', '58mm']} />;
}

export function Sheets() {
  return <Papers types={['intake_receipt', 'workshop_card', 'quote', 'invoice']} sizes={['a4']} />;
}

export function SmallSheets() {
  return <Papers types={['invoice', 'warranty_card']} sizes={['a5', '80mm']} />;
}

function Papers({ types, sizes }: { types: readonly DocumentType[]; sizes: readonly DocumentSize[] }) {
  return types.map((type) => (
    <Sample key={type} name={type}>
      {sizes.flatMap((size) =>
        (['fr', 'ar', 'fr_ar'] as const).map((language) => {
          const settings = { ...resolveDocumentPrintSettings({}, type, { language }), size };
          return (
            <Paper
              key={size + language}
              printable={buildDocument(closed, type, { settings, printCount: 0 })}
            />
          );
        }),
      )}
    </Sample>
  ));
}
