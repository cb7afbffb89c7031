/*
 * Opens the print dialog as a modal and runs its work: printing, sending, or printing on another
 * printer from the menu. The state of the job comes from `usePrintJob`, which the options change
 * and the preview reads, so both show the same settings. All work goes through one action, which
 * keeps the buttons busy, shows an error as a banner and closes the dialog once the outcome says
 * that the document is out. The promise of the modal tells the caller whether the user left to set
 * up a printer.
 */
import { mdiPrinter, mdiShareVariantOutline } from '@mdi/js';
import type { ReactNode } from 'react';
import { documentTypes } from '#core/codes/printing.ts';
import { useText } from '#core/l10n/language.ts';
import { print as printLabel, send } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { MenuAction } from '#core/ui/menu/menu-action.ts';
import { MenuButton } from '#core/ui/menu/menu-button.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { PrintOutcome, PrintRun } from '../../data/print-run.ts';
import type { PrintSubject } from '../../data/print-subject.ts';
import { OptionsAndPreview } from './options-and-preview.tsx';
import { PrintOptions } from './print-options.tsx';
import { PrintPreview } from './print-preview.tsx';
import * as texts from './texts.ts';
import { usePrintJob } from './use-print-job.ts';

/** `setUp` if the user has left to set up a printer. */
type Closing = 'setUp' | undefined;

/**
 * Shows a document, and prints it or saves it as a PDF.
 *
 *     showPrintDialog(container, { type: 'z_report', write: (settings) => zReport(day, settings) });
 */
export function showPrintDialog(
  container: Container,
  subject: PrintSubject,
  started?: PrintRun,
): Promise<Closing> {
  return showPrintModal(container, <PrintDialog subject={subject} started={started} />);
}

/** Opens a `PrintDialog` with further content. */
export function showPrintModal(container: Container, dialog: ReactNode): Promise<Closing> {
  // `Closing` must match what the content passes to `close`: nothing after a print, `'setUp'` from
  // the banner about a missing printer.
  return showModal<Closing>(container, dialog, { size: 'l', fullScreenOnPhone: true });
}

interface PrintDialogProps {
  /** Must be the same object as long as the document does not change. */
  subject: PrintSubject;
  /**
   * Goes before the subject's own title. Without either, the name of the document type is used.
   */
  title?: string;
  /** Shown above the options, for example to choose another document. */
  header?: ReactNode;
  /** Options for this document only. */
  options?: ReactNode;
  /**
   * Further entries of the printer menu, placed after the other printers.
   */
  more?: readonly MenuAction[];
  /** A print that failed, to continue with. */
  started?: PrintRun | undefined;
}

export function PrintDialog({ subject, title, header, options, more = [], started }: PrintDialogProps) {
  const t = useText();
  const container = useContainer();
  const close = useClose();
  // With `started`, the job continues that run instead of beginning with the subject alone.
  const job = usePrintJob(subject, started);
  // The action takes the work as its argument, so printing, sending and the menu share one busy
  // state and one error message. An outcome that is not out leaves the dialog open, with the
  // options as they were, for another attempt.
  const action = useAction(
    (work: () => Promise<PrintOutcome>) => work(),
    ({ isOut }) => isOut && close(),
    { showsError: true, failed: texts.notPrepared },
  );
  // Wraps the work so that its message is shown for every outcome that has one, also where the
  // dialog stays open. Work that throws skips the snack and ends in the banner instead.
  const run = (work: () => Promise<PrintOutcome>) =>
    action.run(async () => {
      const outcome = await work();
      if (outcome.message) showSnack(container, outcome.message, { testId: 'print-outcome' });
      return outcome;
    });
  // The chosen printer is left out because the main button already prints on it. With printers A
  // and B and A chosen, the menu lists B. With the system's dialog chosen, `job.printer` is
  // undefined and both are listed.
  const others = job.printers.filter(({ id }) => id !== job.printer?.id);
  const entries: MenuAction[] = [
    ...others.map((printer) => ({
      label: printer.name,
      icon: mdiPrinter,
      // Prints on this printer straight away, without a detour through the printer field.
      onPress: () => run(() => job.printOn(printer)),
      testId: `print-on-${printer.id}`,
    })),
    ...more,
  ];
  // While work is running, sending loses its handler and the menu is disabled, so a second job
  // cannot be started beside the first. The menu button is left out altogether if there is no
  // other printer and no further entry.
  return (
    <ModalScaffold
      title={title ?? subject.title ?? t(documentTypes.labels[subject.type])}
      primaryLabel={t(printLabel)}
      primaryIcon={mdiPrinter}
      primaryIntent="print"
      onPrimary={() => run(job.print)}
      busy={action.busy}
      actions={
        <>
          <IntentButton
            label={t(send)}
            icon={mdiShareVariantOutline}
            intent="communicate"
            variant="outline"
            onPress={action.busy ? undefined : () => run(job.share)}
            testId="print-send"
          />
          {entries.length > 0 && (
            <MenuButton
              label={t(texts.printer)}
              actions={entries}
              disabled={action.busy}
              testId="print-menu"
            />
          )}
        </>
      }
      message={
        action.message !== undefined && (
          <Banner tone="danger" message={action.message} testId="print-failed" />
        )
      }
      testIds={{ primary: 'print-go', cancel: 'print-cancel', close: 'print-close' }}
    >
      <Stack gap={4}>
        {header}
        <OptionsAndPreview
          options={
            <Stack gap={4}>
              {subject.isDuplicate && (
                <Banner message={t(subject.duplicateNote ?? texts.isDuplicate)} testId="print-duplicate" />
              )}
              {options}
              <PrintOptions job={job} mostCopies={subject.mostCopies} />
            </Stack>
          }
          preview={<PrintPreview subject={subject} settings={job.settings} roll={job.roll} />}
        />
      </Stack>
    </ModalScaffold>
  );
}
