/*
 * Queues three print jobs at once against a fake channel that logs the connected address and byte
 * count of each write, so the log shows both the order of the jobs and their slices. The refused
 * printer in the middle must fail alone, without holding up the job behind it.
 */
import { expect, it } from 'vitest';
import { type BluetoothChannel, bluetoothPrinters } from './bluetooth-printers.ts';

/** Records the calls, and which printer was connected during each write. */
function fakeChannel(refused = '') {
  const log: string[] = [];
  let connected = '';
  const channel: BluetoothChannel = {
    isConnected: async () => connected !== '',
    async connect(address) {
      if (address === refused) return false;
      connected = address;
      return true;
    },
    async write(bytes) {
      log.push(`${connected} ${bytes.length}`);
      return true;
    },
    async disconnect() {
      connected = '';
      return true;
    },
    pairedDevices: () => Promise.reject(new Error('Bluetooth is off')),
  };
  return { channel, log };
}

it('sends to one printer after another, in small slices', async () => {
  const { channel, log } = fakeChannel('off');
  const printers = bluetoothPrinters(channel);
  const results = await Promise.allSettled([
    printers.send({ address: 'receipts' }, new Uint8Array(1300)),
    printers.send({ address: 'off' }, new Uint8Array(10)),
    printers.send({ address: 'labels' }, new Uint8Array(512)),
  ]);
  // 1300 bytes make slices of 512, 512 and 276. Exactly 512 make one, with no empty slice after
  // it.
  expect(log).toEqual(['receipts 512', 'receipts 512', 'receipts 276', 'labels 512']);
  expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  // The channel rejects here, and find turns that into an empty list.
  expect(await printers.find()).toEqual([]);
});
