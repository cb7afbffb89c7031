/** A printer that this device knows, or, without an id, one that somebody tries out before it is saved. */
export interface PrinterTarget {
  readonly id?: string | undefined;
  readonly address: string;
}

/** What a search for printers finds. */
export interface DiscoveredPrinter {
  readonly name: string;
  readonly address: string;
}

/** One way in which this device reaches printers: over the network, Bluetooth, a cable. */
export interface PrinterSocket {
  /** Hands finished commands over. Fails with a `PrinterTransportException` when they did not all arrive. */
  send(printer: PrinterTarget, bytes: Uint8Array): Promise<void>;
  find(): Promise<DiscoveredPrinter[]>;
}

/** The printer was out of reach, or was lost before it had everything. */
export class PrinterTransportException extends Error {
  override name = 'PrinterTransportException';
}

export interface MemoryPrinter extends PrinterSocket {
  /** What has arrived, one entry for each time that something was sent. */
  readonly received: { readonly printer: PrinterTarget; readonly bytes: Uint8Array }[];
  /** Asked at each attempt: a printer that is off takes nothing. */
  isOn: () => boolean;
}

/** Takes everything while it is on. */
export function memoryPrinterSocket(found: DiscoveredPrinter[] = []): MemoryPrinter {
  const socket: MemoryPrinter = {
    received: [],
    isOn: () => true,
    async send(printer, bytes) {
      if (!socket.isOn()) throw new PrinterTransportException(`cannot reach ${printer.address}`);
      socket.received.push({ printer, bytes });
    },
    find: async () => found,
  };
  return socket;
}
