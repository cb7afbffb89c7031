/*
 * Drives the simulated printer over real TCP connections: a test starts one, sends it jobs as the
 * app would and then looks at `prints`. A whole job is parsed when the sender ends the connection,
 * so the results are polled for.
 */
import { expect, it, onTestFinished } from 'vitest';
import { docCode, docRow, docText } from '#documents/blocks.ts';
import { escPosBlocks } from '#printing/commands/escpos-document.ts';
import { tsplProgram } from '#printing/labels/tspl.ts';
import { zplProgram } from '#printing/labels/zpl.ts';
import { sendToPrinter } from '../host/printers/tcp-printer.ts';
import { startPrinter } from './start-printer.ts';

async function printer() {
  // Port 0 lets the system pick a free port, so a printer that already runs on this machine is not
  // in the way.
  const running = await startPrinter(0);
  onTestFinished(() => running.close());
  return running;
}

const code = { kind: 'barcode', data: 'MNT-1', x: 2, y: 10, width: 46, height: 8 } as const;
const word = {
  kind: 'text',
  text: 'A "B"',
  x: 2,
  y: 2,
  size: 3,
  width: 40,
  bold: false,
  anchor: 'left',
} as const;
const link = { kind: 'qr', data: 'https://x.example', x: 30, y: 1, size: 8 } as const;
const label = { width: 50, height: 25, elements: [word, code, link] };

it('shows tickets and labels in every language of the app', async () => {
  const { address, prints } = await printer();
  const ticket = escPosBlocks(
    [docText('Déposé'), docRow('Reste', '900 DA'), docCode('MNT-1', { qrData: 'x' })],
    '58mm',
  );
  // GS V 0, a full cut: it splits one job into two prints, so three sends give four.
  const cut = [0x1d, 0x56, 0x30];
  await sendToPrinter(address, Uint8Array.from([...ticket, ...cut, ...ticket]));
  await sendToPrinter(address, tsplProgram(label, 2, 203));
  await sendToPrinter(address, new TextEncoder().encode(zplProgram(label, 2, 203)));
  await expect.poll(() => prints.length).toBe(4);
  // 5 + 21 + 6 characters fill the 32 columns of a 58 mm line.
  const lines = ['Déposé', `Reste${' '.repeat(21)}900 DA`, 'MNT-1'];
  expect(prints.map(({ paper, copies, problem }) => [paper.texts, copies, problem])).toEqual([
    [lines, 1, undefined],
    [lines, 1, undefined],
    [['A "B"'], 2, undefined],
    [['A "B"'], 2, undefined],
  ]);
  const codesOf = ({ paper }: (typeof prints)[number]) => paper.svg().match(/<path.*?>/g);
  expect(codesOf(prints[3]!)).toEqual(codesOf(prints[2]!));
  const page = await (await fetch(`http://${address}`)).text();
  expect(page.match(/<svg/g)).toHaveLength(4);
});

it('can be off, and be lost in the middle', async () => {
  const running = await printer();
  // 2 MB, so that the sender is still writing when the connection is reset. A short job could
  // vanish into the socket buffers without an error.
  const ticket = Buffer.from('Reçu\n'.repeat(400_000), 'latin1');
  running.power = 'off';
  await expect(sendToPrinter(running.address, ticket)).rejects.toThrow('write to');
  running.power = 'breaks';
  await expect(sendToPrinter(running.address, ticket)).rejects.toThrow('write to');
  running.power = 'on';
  // `A`, a line feed and a full cut make one whole print. The lone ESC after them begins a command
  // that never ends.
  await sendToPrinter(running.address, Uint8Array.of(0x41, 0x0a, 0x1d, 0x56, 0, 0x1b));
  await expect
    .poll(() => running.prints.map(({ problem }) => problem))
    .toEqual(['cut off', undefined, 'cut off']);
});

it('is soon done with fields that never end', async () => {
  const { address, prints } = await printer();
  const start = performance.now();
  await sendToPrinter(address, Buffer.from(`^XA${'^FO1,1'.repeat(250_000)}^XZ\n`));
  // Waits far longer than the limit below, so that slow parsing fails there, with the time it
  // took.
  await expect.poll(() => prints.length, { timeout: 60_000 }).toBe(1);
  expect(performance.now() - start).toBeLessThan(5000);
}, 60_000);
