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

/** This device cannot connect to this kind of printer. */
export class TransportUnavailable extends Error {
  override name = 'TransportUnavailable';

  constructor(connection: PrinterConnection) {
    super(connection);
  }
}

const RETRY_AFTER_MS = 1000;

/**
 * Sends data to printers. Jobs for the same printer wait for each other, and different printers work at the same time.
 * If a printer does not answer, it is tried once more.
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

  /** Set `isDraft` for a printer that is not saved yet. The host finds saved ones by their id. */
  async send(printer: PrinterProfile, bytes: Uint8Array, { isDraft = false } = {}): Promise<void> {
    const { connection, address } = printer;
    const socket = connection === 'systemDialog' ? undefined : this.#sockets[connection];
    if (!socket) throw new TransportUnavailable(connection);
    const target = { id: isDraft ? undefined : printer.id, address };
    // The port is part of the key even if it is the default, because two profiles can mean the same printer.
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
