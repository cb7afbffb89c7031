import { sameValue } from '#core/data/same-value.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import type { PrinterProfile } from '#printing/printers/printer-profile.ts';
import { printDispatcherProvider } from '#printing/send/dispatcher-provider.ts';
import type { Printable, PrintResult } from '#printing/send/print-dispatcher.ts';
import { connectionUnsupported, notPrintedOn } from '../texts.ts';
import type { Paper, PrintSubject } from './print-subject.ts';

const sentTo = text('Envoyé à {name}.', 'Sent to {name}.', 'أُرسل إلى {name}.');
const notPrinted = text("Impossible d'imprimer.", 'Could not print.', 'تعذّرت الطباعة.');

/** The error if a document was not printed completely. */
class NotPrinted extends ExplainedError {
  override name = 'NotPrinted';

  constructor({ status, printer }: Pick<PrintResult, 'status' | 'printer'>) {
    const words = status === 'unavailable' ? connectionUnsupported : printer ? notPrintedOn : notPrinted;
    super(`NotPrinted(${status})`, words, { name: inOwnDirection(printer?.name ?? '') });
  }
}

export interface PrintOutcome {
  /** False if the user cancelled the system's dialog. */
  readonly isOut: boolean;
  /** A message for the user. */
  readonly message?: string | undefined;
}

interface PrintOrder {
  readonly subject: PrintSubject;
  readonly settings: DocumentPrintSettings;
  /** Undefined for the number that is set for the printer. */
  readonly copies?: number | undefined;
}

/**
 * Prints one document. If it fails, it can be printed again, also on another printer, without repeating the copies that
 * were already printed.
 *
 *     const run = new PrintRun(container, { subject, settings });
 *     await run.print(printer);
 */
export class PrintRun {
  readonly #order: PrintOrder;
  readonly #container: Container;
  #begun: Paper | undefined;
  #rest: readonly Printable[] = [];

  constructor(container: Container, order: PrintOrder) {
    this.#container = container;
    this.#order = order;
  }

  get subject(): PrintSubject {
    return this.#order.subject;
  }

  /** Whether this run has the same document and settings, so that it can be continued. */
  isFor({ subject, settings, copies }: PrintOrder): boolean {
    const own = this.#order;
    return own.subject === subject && own.copies === copies && sameValue(own.settings, settings);
  }

  /**
   * Without a printer, the system's dialog opens. For automatic prints set `asShown`: it leaves out secrets such as
   * unlock codes, because nobody may be there to take the paper. Throws `NotPrinted`.
   */
  async print(printer: PrinterProfile | undefined, { asShown = false } = {}): Promise<PrintOutcome> {
    const { subject, settings, copies } = this.#order;
    // Written again as long as nothing was printed, because a manual print after a failed automatic one should contain
    // everything.
    let paper = this.#begun;
    if (!paper) {
      paper = asShown ? { output: await subject.write(settings) } : await paperOf(subject, settings);
      const outputs = subject.writeCopies?.(settings) ?? [paper.output];
      this.#rest = outputs.map((output) => ({ output, copies }));
    }
    const result = await this.#container
      .read(printDispatcherProvider)
      .print({ printer, printables: this.#rest });
    this.#rest = result.rest;
    if (result.printed > 0) {
      this.#begun = paper;
      const { tellsSecrets = false } = paper;
      const name = result.printer?.name;
      void subject.handedOut?.({ settings, channel: 'device_print', printer: name, tellsSecrets });
    }
    if (result.status === 'cancelled') return { isOut: false };
    if (result.status !== 'sent') {
      if (result.status === 'failed') noteFailure(this.#container, result.error);
      throw new NotPrinted(result);
    }
    const { warning = result.printer && sentTo } = paper;
    const t = this.#container.read(screenTextProvider);
    const name = inOwnDirection(result.printer?.name ?? '');
    return { isOut: true, message: warning && t(warning, { name }) };
  }
}

export async function paperOf(subject: PrintSubject, settings: DocumentPrintSettings): Promise<Paper> {
  return (await subject.writeForPaper?.(settings)) ?? { output: await subject.write(settings) };
}
