import { mdiPrinter } from '@mdi/js';
import type { DocumentType } from '#core/codes/printing.ts';
import { useText } from '#core/l10n/language.ts';
import { print } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { useShortcuts } from '#core/ui/page/use-shortcuts.ts';
import { availableCaseDocumentKinds } from '#documents/cases/available-documents.ts';
import { currentCycleOf } from '#documents/cases/cycles.ts';
import { billedVisits } from '#documents/cases/visits.ts';
import type { AutoPrintTrigger } from '#documents/document-kinds.ts';
import { caseSubject } from '../../data/cases/case-subject.ts';
import { loadPrintedCase, type PrintedCase } from '../../data/cases/printed-case.ts';
import type { PrintSubject } from '../../data/print-subject.ts';
import { printAutomatically } from '../print-automatically.ts';
import { showPrintModal } from '../print-dialog/print-dialog.tsx';
import { CasePrintDialog } from './case-print-dialog.tsx';

interface Wanted {
  type?: DocumentType;
  /** The payment for a receipt. By default, the last one. */
  paymentId?: string;
}

/**
 * Opens the print dialog for a repair's documents. Returns whether there are any.
 *
 *     printCase(container, repair.id, { type: 'payment_receipt', paymentId: payment.id });
 */
export async function printCase(container: Container, caseId: string, wanted: Wanted = {}): Promise<boolean> {
  const data = await loadPrintedCase(container, caseId);
  const kinds = data ? availableCaseDocumentKinds(data) : [];
  if (!data || kinds.length === 0) return false;
  const numbered = currentCycleOf(data).isUnheard ? loadNumbered(container, data) : undefined;
  await showPrintModal(
    container,
    <CasePrintDialog opened={data} numbered={numbered} kinds={kinds} {...wanted} />,
  );
  return true;
}

/** The repair again, once the server has given its invoice a number, if it can be reached. */
async function loadNumbered(container: Container, opened: PrintedCase): Promise<PrintedCase> {
  if (container.read(isOnlineProvider)) await container.read(syncEngineProvider).sync();
  return (await loadPrintedCase(container, opened.id).catch(() => undefined)) ?? opened;
}

/** The receipt for one payment, to show it. Undefined if there is none. */
export async function caseReceipt(
  container: Container,
  caseId: string,
  paymentId: string,
): Promise<PrintSubject | undefined> {
  const data = await loadPrintedCase(container, caseId);
  const isThere = data && availableCaseDocumentKinds(data).includes('payment_receipt');
  return isThere ? caseSubject(container, data, 'payment_receipt', { paymentId }) : undefined;
}

/** Prints documents automatically after an action on a repair. Do not wait for it. */
export async function printAfter(
  container: Container,
  trigger: AutoPrintTrigger,
  caseId: string,
  paymentId?: string,
): Promise<void> {
  async function load() {
    if (trigger === 'handover') await invoiceNumbered(container);
    return loadPrintedCase(container, caseId);
  }
  // Loaded once for all documents, and only if something is printed.
  let loading: ReturnType<typeof load> | undefined;
  await printAutomatically(container, trigger, async (type) => {
    loading ??= load();
    const data = await loading;
    const isThere = data && availableCaseDocumentKinds(data).includes(type);
    // After a free repair under warranty, the last invoice is an old one, which the customer already has.
    const isNew = data && (type !== 'invoice' || billedVisits(data).at(-1)?.cycle === currentCycleOf(data));
    return isThere && isNew ? caseSubject(container, data, type, { paymentId }) : undefined;
  });
}

const PATIENCE = 5000;

/** Syncs first, because the server gives the invoice its number. Does not wait for long, or without a connection. */
async function invoiceNumbered(container: Container): Promise<void> {
  if (!container.read(isOnlineProvider)) return;
  const patience = new Promise<void>((resolve) => setTimeout(resolve, PATIENCE));
  await Promise.race([container.read(syncEngineProvider).sync(), patience]);
}

/** The print button of a repair. Undefined for none, such as a sample, for which nothing is printed. */
export function usePrintAction(caseId: string | undefined, wanted?: Wanted): PageAction | undefined {
  const t = useText();
  const container = useContainer();
  // Prevents a second dialog while the first one is loading.
  const opening = useAction(async () => caseId && printCase(container, caseId, wanted));
  const onPress = caseId ? opening.run : undefined;
  useShortcuts({ 'Ctrl+P': onPress });
  return (
    onPress && {
      label: t(print),
      icon: mdiPrinter,
      intent: 'print',
      shortcut: 'Ctrl+P',
      pinned: true,
      onPress,
      testId: 'case-print',
    }
  );
}
