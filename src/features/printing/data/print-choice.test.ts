/*
 * Checks how the routes, the printers and the usual size of a document lead to a printer and a
 * paper size. Three sample printers serve the cases: a narrow roll, sheets and labels. The
 * expected size mostly follows the paper of the printer, and the usual size remains where there is
 * no printer.
 */
import { describe, expect, it } from 'vitest';
import { documentKinds } from '#documents/document-kinds.ts';
import { PrinterResolver } from '#printing/printers/printer-resolver.ts';
import { somePrinter } from '#printing/printers/some-printer.ts';
import { usualChoice, withPrinter, withSize } from './print-choice.ts';

const counter = somePrinter({ id: 'counter', paperWidthMm: 58 });
const office = somePrinter({ id: 'office', role: 'a4', connection: 'systemDialog', language: 'pdf' });
const labels = somePrinter({ id: 'labels', role: 'label', language: 'tspl', labelSize: '40x30' });
const printers = [counter, office, labels];
const { sizes } = documentKinds.intake_receipt;

describe('what a document is printed on', () => {
  const toOffice = { type: 'intake_receipt', printerId: 'office', autoPrint: undefined } as const;

  it.each([
    ['the default printer, with the paper that is in it', [], 'intake_receipt', '80mm', ['58mm', 'counter']],
    ['the labels that are loaded', [], 'item_label', '50x25', ['40x30', 'labels']],
    ['the printer that was chosen for it', [toOffice], 'intake_receipt', '80mm', ['a5', 'office']],
  ] as const)('is %s', (_name, routes, type, usualSize, expected) => {
    // In the third row, the route leads to the office printer, so 80mm becomes a5 before a printer
    // is looked up by layout.
    const resolver = new PrinterResolver(printers, routes);
    const { size, printer } = usualChoice(resolver, type, documentKinds[type].sizes, usualSize);
    expect([size, printer?.id]).toEqual(expected);
  });

  it('is the dialog of the system where there is no printer', () => {
    const choice = usualChoice(new PrinterResolver([], []), 'intake_receipt', sizes, '80mm');
    expect(choice).toEqual({ size: '80mm', printer: undefined });
  });

  it('follows what is chosen: the size the printer, and the printer the size', () => {
    const resolver = new PrinterResolver(printers, []);
    const onSheet = withPrinter({ size: '80mm', printer: counter }, office, sizes);
    expect(onSheet).toEqual({ size: 'a5', printer: office });
    // The office printer also takes a4, so it is kept. It has no 80mm paper, so the next line gets
    // the counter printer from the resolver.
    expect(withSize(onSheet, 'a4', resolver, 'intake_receipt').printer).toBe(office);
    expect(withSize(onSheet, '80mm', resolver, 'intake_receipt').printer).toBe(counter);
  });
});
