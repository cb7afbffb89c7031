import type { PrinterConnection } from '#core/codes/printing.ts';
import { oneByOne } from '#core/data/one-by-one.ts';
import type { PrinterSockets } from '#platform/device.ts';
import {
  type PrinterSocket,
  type PrinterTarget,
  PrinterTransportException,
} from '#platform/printer-socket.ts';
import { parsePrinterAddress } from '../printers/printer-address.ts';
import type { PrinterProfile } from '../printers/printer-profile.ts';

/** This device has no way to such a printer. */
export class TransportUnavailable extends Error {
  override name = 'TransportUnavailable';

  constructor(connection: PrinterConnection) {
    super(connection);
  }
}

const RETRY_AFTER_MS = 1000;

/**
 * Sends to printers. What goes to one printer waits its turn, whoever sends it; different printers print at the same time.
 * A printer that does not answer gets a second chance.
 */
export class PrinterLanes {
  readonly #sockets: PrinterSockets;
  readonly #pause: () => Promise<unknown>;
  readonly #lanes = new Map<string, ReturnType<typeof oneByOne>>();

  constructor(
    sockets: PrinterSockets,
    pause = () => new Promise((resolve) => setTimeout(resolve, RETRY_AFTER_MS)),
  ) {
    this.#sockets = sockets;
    this.#pause = pause;
  }

  /** `isDraft` is for a printer that is tried out: the device finds others by their id. */
  async send(printer: PrinterProfile, bytes: Uint8Array, { isDraft = false } = {}): Promise<void> {
    const { connection, address } = printer;
    const socket = connection === 'systemDialog' ? undefined : this.#sockets[connection];
    if (!socket) throw new TransportUnavailable(connection);
    const target = { id: isDraft ? undefined : printer.id, address };
    // Two profiles can stand for one printer, with or without the usual port.
    const { host, port } = parsePrinterAddress(address.trim());
    const key = connection === 'network' ? `${host.toLowerCase()}:${port}` : `${connection}|${address}`;
    const inTurn = this.#lanes.get(key) ?? oneByOne();
    this.#lanes.set(key, inTurn);
    await inTurn(() => this.#attempt(socket, target, bytes));
  }

  async #attempt(socket: PrinterSocket, target: PrinterTarget, bytes: Uint8Array): Promise<void> {
    try {
      await socket.send(target, bytes);
    } catch (error) {
      if (!(error instanceof PrinterTransportException)) throw error;
      await this.#pause();
      await socket.send(target, bytes);
    }
  }
}
