import { type DiscoveredPrinter, type PrinterSocket, PrinterTransportException } from './printer-socket.ts';

/** The device's Bluetooth connection. There is one at a time for the whole app. */
export interface BluetoothChannel {
  isConnected(): Promise<boolean>;
  connect(address: string): Promise<boolean>;
  write(bytes: Uint8Array): Promise<boolean>;
  disconnect(): Promise<boolean>;
  pairedDevices(): Promise<DiscoveredPrinter[]>;
}

/** Small printers lose data that arrives faster than they can take it. */
const SLICE = 512;
const PAUSE_MS = 20;

/** Printers over Bluetooth. They take turns, as they share one connection. */
export function bluetoothPrinters(channel: BluetoothChannel): PrinterSocket {
  let last: Promise<unknown> = Promise.resolve();
  return {
    send({ address }, bytes) {
      const sent = last.then(() => sendOver(channel, address, bytes));
      last = sent.catch(() => {});
      return sent;
    },
    find: () => channel.pairedDevices().catch(() => []),
  };
}

async function sendOver(channel: BluetoothChannel, address: string, bytes: Uint8Array): Promise<void> {
  // A connection that is still open may lead to another printer.
  if (await succeeds(channel.isConnected())) await succeeds(channel.disconnect());
  if (!(await succeeds(channel.connect(address)))) {
    throw new PrinterTransportException(`cannot connect to ${address}`);
  }
  try {
    for (let start = 0; start < bytes.length; start += SLICE) {
      if (start > 0) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
      if (!(await succeeds(channel.write(bytes.subarray(start, start + SLICE))))) {
        throw new PrinterTransportException(`Bluetooth write to ${address} failed`);
      }
    }
  } finally {
    await succeeds(channel.disconnect());
  }
}

function succeeds(call: Promise<boolean>): Promise<boolean> {
  return call.catch(() => false);
}
