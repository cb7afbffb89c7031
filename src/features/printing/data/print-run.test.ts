/*
 * Checks what a PrintRun sends after a failed attempt. The real dispatcher and lanes work with a
 * socket in memory, while rendering is replaced: each label becomes one byte, its width. The
 * received bytes therefore tell which labels came out, and in which order. Both tests let an
 * automatic print fail, switch the printer on again and print by hand with the same run.
 */
import { expect, it } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import type { LabelBatch } from '#documents/document.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { memoryPrinterSocket } from '#platform/printer-socket.ts';
import { somePrinter } from '#printing/printers/some-printer.ts';
import { printDispatcherProvider } from '#printing/send/dispatcher-provider.ts';
import { PrintDispatcher } from '#printing/send/print-dispatcher.ts';
import { PrinterLanes } from '#printing/send/printer-lanes.ts';
import { PrintRun } from './print-run.ts';
import type { PrintSubject } from './print-subject.ts';

const settings = resolveDocumentPrintSettings({}, 'item_label');
const printer = somePrinter({ role: 'label', language: 'tspl' });
const labels = (...widths: number[]): LabelBatch => ({
  reference: 'MNT-1',
  labels: widths.map((width) => ({ width, height: 25, elements: [] })),
});

/** A run with several labels, and the printed ones, identified by their widths. */
function start(subject: PrintSubject) {
  const network = memoryPrinterSocket();
  const dispatcher = new PrintDispatcher(new PrinterLanes({ network }, async () => {}), {
    ticket: async () => new Uint8Array(),
    // A byte holds 0 to 255, so the widths in these tests must stay in that range to be told
    // apart.
    labels: async (all) => all.map(({ width }) => Uint8Array.of(width)),
    systemDialog: async () => true,
  });
  const container = new Container([override(printDispatcherProvider, () => dispatcher)]);
  // A function, so that it reads what has been received at the time of the call.
  const out = () => network.received.map(({ bytes }) => bytes[0]);
  return { network, out, run: new PrintRun(container, { subject, settings }) };
}

it('prints by hand only what is missing of labels that came out by themselves', async () => {
  const subject: PrintSubject = { type: 'item_label', write: () => labels(1, 2, 3) };
  const { network, out, run } = start(subject);
  // The printer is on until it has received one label: 1 comes out, 2 and 3 remain.
  network.isOn = () => network.received.length < 1;
  await expect(run.print(printer, { asShown: true })).rejects.toThrow('NotPrinted');
  network.isOn = () => true;
  // The same request as by the print dialog, if nobody has changed the number of copies.
  expect(run.isFor({ subject, settings: { ...settings }, copies: undefined })).toBe(true);
  // The run kept its paper because something was printed, so only 2 and 3 are sent. Starting over
  // would repeat the 1.
  await run.print(printer);
  expect(out()).toEqual([1, 2, 3]);
});

it('tells what only paper may say where somebody prints by hand what did not come out', async () => {
  const { network, out, run } = start({
    type: 'workshop_card',
    write: () => labels(1),
    writeForPaper: async () => ({ output: labels(2), tellsSecrets: true }),
  });
  // Nothing comes out at first, so the run keeps no paper and writes it again, this time with
  // writeForPaper. Sending the old rest would give 1 instead of 2.
  network.isOn = () => false;
  await expect(run.print(printer, { asShown: true })).rejects.toThrow('NotPrinted');
  network.isOn = () => true;
  await run.print(printer);
  expect(out()).toEqual([2]);
});
