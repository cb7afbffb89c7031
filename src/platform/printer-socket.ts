/** A printer that was saved on this device, or one without an id that is tried out first. */
export interface PrinterTarget {
  readonly id?: string | undefined;
  readonly address: string;
}

/** What a search for printers finds. */
export interface DiscoveredPrinter {
  readonly name: string;
  readonly address: string;
}

/** A connection to printers: over the network, Bluetooth or a cable. */
export interface PrinterSocket {
  /** Sends commands to a printer. Throws a `PrinterTransportException` unless all of them arrived. */
  send(printer: PrinterTarget, bytes: Uint8Array): Promise<void>;
  find(): Promise<DiscoveredPrinter[]>;
}

/** The printer could not be reached, or was lost before everything had arrived. */
export class PrinterTransportException extends Error {
  override name = 'PrinterTransportException';
}

export interface MemoryPrinter extends PrinterSocket {
  /** What has arrived, with an entry for each call of `send`. */
  readonly received: { readonly printer: PrinterTarget; readonly bytes: Uint8Array }[];
  /** Set it to return false for a printer that is off. */
  isOn: () => boolean;
}

/** A printer for tests, which takes everything while it is on. */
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
