import { joinBytes } from '#core/data/join-bytes.ts';
import type { DocumentOutput, LabelBatch, PrintDocument } from '#documents/document.ts';
import type { PrintLabel } from '#documents/label.ts';
import { afterTicket } from '../commands/escpos-ticket.ts';
import { type PrinterProfile, usesSystemDialog } from '../printers/printer-profile.ts';
import { type PrinterLanes, TransportUnavailable } from './printer-lanes.ts';

/** What to print, and how often. Without `copies`, the printer's setting counts. */
export interface Printable {
  readonly output: DocumentOutput;
  readonly copies?: number | undefined;
}

type PrintStatus =
  /** Everything was printed. */
  | 'sent'
  /** The user closed the system's dialog, or there was nothing to print. */
  | 'cancelled'
  /** This device cannot connect to that kind of printer. */
  | 'unavailable'
  | 'failed';

export interface PrintResult {
  readonly status: PrintStatus;
  readonly printer: PrinterProfile | undefined;
  /** How many of the printables were printed at least once. Also set if a later one failed. */
  readonly printed: number;
  /** What was not printed. Printing this again creates no duplicates. */
  readonly rest: readonly Printable[];
  /** The error, for the log. */
  readonly error?: unknown;
}

interface PrintJob {
  /** Undefined opens the system's print dialog, which prints on any paper. */
  readonly printer: PrinterProfile | undefined;
  readonly printables: readonly Printable[];
  /** Whether this is a test of a printer that has not been saved yet. */
  readonly isDraft?: boolean;
}

interface Renderers {
  ticket(document: PrintDocument, printer: PrinterProfile): Promise<Uint8Array>;
  /** The commands that print each label `copies` times. */
  labels(labels: readonly PrintLabel[], copies: number, printer: PrinterProfile): Promise<Uint8Array[]>;
  /** Opens the system's print dialog for everything as one PDF. Resolves to false if the user cancels. */
  systemDialog(printables: readonly Printable[], printer: PrinterProfile | undefined): Promise<boolean>;
}

/**
 * Prints documents and labels. Everything the app prints goes through here. It never throws: the result tells what was
 * printed.
 *
 *     const result = await dispatcher.print({ printer, printables: [{ output: receipt }] });
 *     if (result.rest.length > 0) offer(() => dispatcher.print({ printer, printables: result.rest }));
 */
export class PrintDispatcher {
  readonly #lanes: PrinterLanes;
  readonly #render: Renderers;

  constructor(lanes: PrinterLanes, render: Renderers) {
    this.#lanes = lanes;
    this.#render = render;
  }

  async print(job: PrintJob): Promise<PrintResult> {
    const { printer, printables } = job;
    let printed = 0;
    let rest = printables;
    try {
      if (printables.length > 0 && (!printer || usesSystemDialog(printer))) {
        const isOut = await this.#render.systemDialog(printables, printer);
        const left = isOut ? { printed: printables.length, rest: [] } : { printed, rest };
        return { status: isOut ? 'sent' : 'cancelled', printer, ...left };
      }
      for (const [index, printable] of printables.entries()) {
        const later = printables.slice(index + 1);
        let isOut = false;
        for await (const left of this.#printOne(printable, printer!, job.isDraft)) {
          if (!isOut) printed++;
          isOut = true;
          rest = [...left, ...later];
        }
        rest = later;
      }
      return { status: printed > 0 ? 'sent' : 'cancelled', printer, printed, rest };
    } catch (error) {
      const status = error instanceof TransportUnavailable ? 'unavailable' : 'failed';
      return { status, printer, printed, rest, error };
    }
  }

  /** Prints one printable. After each successful print, yields what is left of it. */
  async *#printOne(
    { output, copies }: Printable,
    printer: PrinterProfile,
    isDraft: boolean | undefined,
  ): AsyncGenerator<Printable[]> {
    const send = (bytes: Uint8Array) => this.#lanes.send(printer, bytes, { isDraft });
    if ('labels' in output) yield* this.#printLabels(output, copies ?? 1, printer, send);
    else yield* this.#printTicket(output, copies ?? printer.copies, printer, send);
  }

  async *#printTicket(document: PrintDocument, copies: number, printer: PrinterProfile, send: Send) {
    const ticket = await this.#render.ticket(document, printer);
    const lastTicket = joinBytes([ticket, afterTicket(document, printer)]);
    for (let left = copies - 1; left >= 0; left--) {
      await send(left === 0 ? lastTicket : ticket);
      yield copiesOf(document, left);
    }
  }

  async *#printLabels(batch: LabelBatch, copies: number, printer: PrinterProfile, send: Send) {
    // Label printers print all copies of a program or none. Receipt printers print labels as pictures while these
    // arrive, so each copy is sent alone, to know exactly what was printed.
    const atOnce = printer.language === 'escpos' ? 1 : copies;
    const programs = await this.#render.labels(batch.labels, atOnce, printer);
    for (const [index, program] of programs.entries()) {
      const [current, ...others] = batch.labels.slice(index);
      for (let left = copies - atOnce; left >= 0; left -= atOnce) {
        await send(program);
        yield [
          ...copiesOf({ ...batch, labels: [current!] }, left),
          ...copiesOf({ ...batch, labels: others }, others.length > 0 ? copies : 0),
        ];
      }
    }
  }
}

type Send = (bytes: Uint8Array) => Promise<void>;

function copiesOf(output: DocumentOutput, copies: number): Printable[] {
  return copies > 0 ? [{ output, copies }] : [];
}
