/*
 * Shows repair documents in the gallery by type, paper size and language. The samples share a few
 * sets of test data, two of which are varied here to reach other cases. Each exported component
 * picks the data, types and sizes, and `Papers` builds one paper for each combination.
 */
import type { DocumentType } from '#core/codes/printing.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { buildDocument } from '#documents/cases/build-document.ts';
import type { CaseDocumentsData } from '#documents/cases/case-documents-data.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { delivered, phone, reopened, repair, stay, tablet } from '#documents/testing/some-repair.ts';
import { longHeader } from '../testing/some-document.ts';
import { Paper } from './paper.tsx';

/**
 * An unpaid balance with tax, two devices and a long shop header, to fill the pages. The cycles
 * all take their terms from `stay`, not from their own data. The totals are set by hand and are
 * not calculated from the payments.
 */
const owed: CaseDocumentsData = {
  ...delivered,
  shop: longHeader,
  cycles: delivered.cycles.map((cycle) => ({ ...cycle, terms: { ...stay.terms, taxEnabled: true } })),
  balance: 450_000,
  devices: [phone, tablet],
  billedTotal: 650_000,
};
/**
 * Only final payments are turned into write-offs, which have no method. Other payments stay as
 * they were.
 */
const writtenOff: CaseDocumentsData = {
  ...delivered,
  payments: delivered.payments.map((payment) =>
    payment.type === 'final' ? { ...payment, type: 'write_off', method: null } : payment,
  ),
};

export function Receipts() {
  const types = ['intake_receipt', 'workshop_card', 'payment_receipt'] as const;
  return <Papers of={repair} types={types} sizes={['80mm', '58mm']} />;
}

export function ReceiptsOfReturns() {
  return <Papers of={reopened} types={['intake_receipt', 'workshop_card', 'invoice']} sizes={['80mm']} />;
}

export function WrittenOff() {
  return <Papers of={writtenOff} types={['payment_receipt', 'invoice']} sizes={['80mm']} />;
}

export function Sheets() {
  return <Papers of={owed} types={['intake_receipt', 'workshop_card', 'quote', 'invoice']} sizes={['a4']} />;
}

export function SmallSheets() {
  return <Papers of={owed} types={['invoice', 'warranty_card']} sizes={['a5', 'a6', '80mm']} />;
}

interface PapersProps {
  of: CaseDocumentsData;
  types: readonly DocumentType[];
  sizes: readonly DocumentSize[];
}

/**
 * Three types in two sizes give 18 papers, because each size is shown in three languages.
 */
function Papers({ of, types, sizes }: PapersProps) {
  return types.map((type) => (
    <Sample key={type} name={type}>
      {sizes.flatMap((size) =>
        (['fr', 'ar', 'fr_ar'] as const).map((language) => {
          // The size comes after the resolved settings, so that it replaces theirs.
          const settings = { ...resolveDocumentPrintSettings({}, type, { language }), size };
          return (
            <Paper key={size + language} printable={buildDocument(of, type, { settings, printCount: 0 })} />
          );
        }),
      )}
    </Sample>
  ));
}
