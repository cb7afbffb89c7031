/*
 * Checks what the dispatcher sends, in which order, and what it reports when sending stops
 * halfway. `shop` joins a real `PrintDispatcher` and real `PrinterLanes` to a printer socket in
 * memory and to renderers that return short readable text instead of printer commands. The tests
 * switch the socket on and off through `network.isOn`, then compare the received bytes, the opened
 * dialogs and the result.
 */
import { expect, it } from 'vitest';
import type { PrintDocument } from '#documents/document.ts';
import { memoryPrinterSocket } from '#platform/printer-socket.ts';
import { somePrinter } from '../printers/some-printer.ts';
import { PrintDispatcher } from './print-dispatcher.ts';
import { PrinterLanes } from './printer-lanes.ts';

/**
 * The type doubles as the reference, so a test recognises a document both in the bytes of a ticket
 * and in the list of dialogs.
 */
function paper(type: PrintDocument['type'] = 'intake_receipt'): PrintDocument {
  const language = { language: 'fr', bilingual: false } as const;
  return { type, ...language, size: '80mm', reference: type, blocks: [], duplicateMark: undefined };
}

const label = { width: 50, height: 25, elements: [] };
const labels = { reference: 'MNT-1', labels: [label, { ...label, width: 62 }] };

function shop({ confirms = true } = {}) {
  const network = memoryPrinterSocket();
  const dialogs: string[] = [];
  // The pause before a second attempt resolves at once, so failures cost no time. Only `network`
  // has a socket, which makes a USB printer unavailable.
  const dispatcher = new PrintDispatcher(new PrinterLanes({ network }, async () => {}), {
    ticket: async ({ type }) => new TextEncoder().encode(type),
    labels: async (all, copies) => all.map(({ width }) => new TextEncoder().encode(`${copies} x ${width}`)),
    async systemDialog(printables) {
      dialogs.push(printables.map(({ output, copies = 1 }) => `${copies} × ${output.reference}`).join());
      return confirms;
    },
  });
  // Latin-1 keeps a byte such as 0xFA as one character. UTF-8 would replace it, and the drawer
  // command could not be compared.
  const printed = () => network.received.map(({ bytes }) => new TextDecoder('latin1').decode(bytes));
  return { network, dispatcher, printed, dialogs };
}

const printer = somePrinter({ copies: 2, openCashDrawer: true });

it('prints as often as the printer is set to, and opens the till once', async () => {
  const { dispatcher, printed } = shop();
  const result = await dispatcher.print({
    printer,
    printables: [{ output: paper('payment_receipt') }],
  });
  expect(result).toMatchObject({ status: 'sent', printed: 1, rest: [] });
  // The printable sets no `copies`, so the printer's 2 count. Only the last ticket carries the
  // bytes for the drawer.
  expect(printed()).toEqual(['payment_receipt', 'payment_receipt\x1bp\x00\x19\xfa']);
});

it.each([
  ['escpos', ['1 x 50', '1 x 50', '1 x 50', '1 x 62', '1 x 62', '1 x 62']],
  // Label printers get one program for all copies.
  ['tspl', ['3 x 50', '3 x 62']],
] as const)('goes on where labels in %s were cut off', async (language, all) => {
  // With `escpos` and a cut after 4 sends, the rest is the label of width 62 with 2 copies, then
  // the receipt. Printing that rest sends `1 x 62` twice more, which completes the list without a
  // duplicate.
  for (let cutAfter = 1; cutAfter < all.length; cutAfter++) {
    const { dispatcher, network, printed } = shop();
    const job = { printer: { ...printer, language, copies: 1 } } as const;
    network.isOn = () => network.received.length < cutAfter;
    const printables = [{ output: labels, copies: 3 }, { output: paper() }];
    const cut = await dispatcher.print({ ...job, printables });
    expect(cut).toMatchObject({ status: 'failed', printed: 1 });
    expect(printed()).toEqual(all.slice(0, cutAfter));
    network.isOn = () => true;
    const finished = await dispatcher.print({ ...job, printables: cut.rest });
    expect(finished).toMatchObject({ status: 'sent', rest: [] });
    expect(printed()).toEqual([...all, 'intake_receipt']);
  }
});

it('lets prints for one printer wait for each other, also after a failure', async () => {
  const { dispatcher, network, printed } = shop();
  let attempts = 0;
  // The first job fails at attempts 1 and 2, so the second job succeeds with attempt 3. If the two
  // did not share a lane, their first attempts would use up both failures and both jobs would end
  // as sent.
  network.isOn = () => ++attempts > 2;
  // Two profiles for the same printer. One contains the default port in its address.
  const at = (address: string) => ({ printer: { ...printer, address, copies: 1 } });
  const results = await Promise.all([
    dispatcher.print({ ...at('10.0.0.5'), printables: [{ output: paper('invoice') }] }),
    dispatcher.print({ ...at('10.0.0.5:9100'), printables: [{ output: paper('quote') }] }),
  ]);
  expect(results.map(({ status }) => status)).toEqual(['failed', 'sent']);
  expect(printed()).toEqual(['quote']);
});

it.each([
  ['no printer', undefined, 'sent', ['1 × quote']],
  ['a printer of the system', somePrinter({ language: 'pdf' }), 'sent', ['1 × quote']],
  ['no way to the printer', somePrinter({ connection: 'usb' }), 'unavailable', []],
] as const)('says what came of it with %s', async (_, asked, status, shown) => {
  const { dispatcher, dialogs } = shop();
  expect((await dispatcher.print({ printer: asked, printables: [{ output: paper('quote') }] })).status).toBe(
    status,
  );
  expect(dialogs).toEqual(shown);
});

it('counts nothing that somebody took back', async () => {
  const { dispatcher } = shop({ confirms: false });
  const job = { printer: undefined, printables: [{ output: paper() }] } as const;
  expect(await dispatcher.print(job)).toMatchObject({ status: 'cancelled', printed: 0 });
});
