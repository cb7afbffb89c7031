/*
 * Lets the user print the documents of a repair from one dialog. The case data, the chosen kind,
 * the payment and the cycle are state; the subject for PrintDialog is derived from them, so a new
 * choice leads to a new subject. Printing everything takes another path: it closes the dialog,
 * gives printAll one subject for each kind and shows the returned message in a snack.
 */
import { mdiPrinter } from '@mdi/js';
import { useEffect, useMemo, useState } from 'react';
import { shownReference } from '#core/codes/case-reference.ts';
import { type DocumentType, documentTypes } from '#core/codes/printing.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { print } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { receiptedPayments } from '#documents/cases/case-documents-data.ts';
import { referenceIn } from '#documents/cases/cycles.ts';
import { billedVisits } from '#documents/cases/visits.ts';
import { caseSubject } from '../../data/cases/case-subject.ts';
import type { PrintedCase } from '../../data/cases/printed-case.ts';
import { printAll } from '../../data/print-all.ts';
import { PrintDialog } from '../print-dialog/print-dialog.tsx';
import { documentIcons } from './document-icons.ts';

const documentLabel = text('Document', 'Document', 'المستند');
const payment = text('Paiement', 'Payment', 'الدفعة');
const everything = text('Tout imprimer', 'Print all', 'طباعة الكل');

interface CasePrintDialogProps {
  /**
   * Read once, as the first value of the state. A later change of this prop has no effect; newer
   * data comes through the promise below.
   */
  opened: PrintedCase;
  /** Right after a hand-over, the invoice is a pro forma until this is there. Nobody waits for it. */
  numbered?: Promise<PrintedCase> | undefined;
  /**
   * Must not be empty, because the first kind is the fallback for the selection.
   */
  kinds: readonly DocumentType[];
  type?: DocumentType;
  paymentId?: string;
}

/** The print dialog for a repair's documents, one at a time or all at once. */
export function CasePrintDialog({ opened, numbered, kinds, type: wanted, paymentId }: CasePrintDialogProps) {
  const t = useText();
  const container = useContainer();
  const close = useClose();
  const [data, setData] = useState(opened);
  // Replacing the data also rebuilds the subject. The void matters: React takes what an effect
  // returns for its cleanup function, and a promise is not one.
  useEffect(() => void numbered?.then(setData), [numbered]);
  // A wanted kind that is not offered here falls back to the first one.
  const [type, setType] = useState(() => kinds.find((kind) => kind === wanted) ?? kinds[0]!);
  const payments = receiptedPayments(data.payments);
  // Without a given payment, the last in the list is selected. It is undefined if there are none.
  const [paid, setPaid] = useState(paymentId ?? payments.at(-1)?.id);
  const invoices = useMemo(() => billedVisits(data), [data]);
  const [cycle, setCycle] = useState(invoices.at(-1)?.cycle.number);
  // PrintRun.isFor compares subjects by identity. Without the memo, each render would make a new
  // object, and a partly printed run would no longer match it.
  const subject = useMemo(
    () => caseSubject(container, data, type, { paymentId: paid, cycle }),
    [container, data, type, paid, cycle],
  );
  async function printEverything(): Promise<void> {
    // Closed first, so that the user need not wait for the printers. What follows only needs the
    // container and the values captured here.
    close();
    // The payment and cycle selected in the dialog are not passed on, so they have no influence on
    // these prints.
    const { message = '' } = await printAll(
      container,
      kinds.map((kind) => caseSubject(container, data, kind)),
    );
    // The message is optional in PrintOutcome, hence the empty default above.
    showSnack(container, message, { testId: 'print-all-done' });
  }
  return (
    <PrintDialog
      // Each document begins with its own size and language.
      key={type}
      subject={subject}
      title={joinFacts([t(print), shownReference(data.reference, data.currentCycle)])}
      header={
        <ChipField
          label={t(documentLabel)}
          value={type}
          onChange={(kind) => kind && setType(kind)}
          options={kinds.map((value) => ({
            value,
            label: t(documentTypes.labels[value]),
            icon: documentIcons[value],
            testId: `case-print-doc-${value}`,
          }))}
          hideLabel
          testId="case-print-documents"
        />
      }
      options={
        type === 'payment_receipt' && payments.length > 1 ? (
          <SelectField
            label={t(payment)}
            value={paid}
            onChange={setPaid}
            options={payments.map(({ id, number }) => ({ value: id, label: number }))}
            testId="case-print-payment"
          />
        ) : (
          type === 'invoice' &&
          invoices.length > 1 && (
            <SelectField
              label={t(documentTypes.labels.invoice)}
              value={cycle}
              onChange={setCycle}
              options={invoices.map((visit) => ({
                value: visit.cycle.number,
                label: visit.invoiceNumber ?? referenceIn(visit.cycle, data),
              }))}
              testId="case-print-invoice"
            />
          )
        )
      }
      more={
        kinds.length > 1
          ? [
              {
                label: t(everything),
                icon: mdiPrinter,
                apart: true,
                onPress: printEverything,
                testId: 'print-all',
              },
            ]
          : []
      }
    />
  );
}
