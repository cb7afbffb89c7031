import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocket, WebSocketServer } from 'ws';
import { readObject } from '#core/data/json.ts';
import {
  type Call,
  closeCodes,
  type DeviceFacts,
  type HostCalls,
  packError,
  presence,
} from '#platform/host/protocol.ts';

interface Options {
  readonly calls: HostCalls;
  readonly admits: (request: IncomingMessage) => boolean;
  /** What a page is told when it gets the device. */
  readonly facts: () => Promise<DeviceFacts>;
  /** The page with the device has gone, but may come back. */
  readonly onLeave: () => unknown;
  /** Another page gets the device. */
  readonly onChange: () => unknown;
}

/** Gives the device to one page at a time, and carries out that page's calls in order. */
export class PageTurn {
  readonly #options: Options;
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 256 * 1024 * 1024 });
  #page = '';
  #socket: WebSocket | undefined;

  constructor(options: Options) {
    this.#options = options;
  }

  isFor(page: unknown): boolean {
    return this.#socket !== undefined && page === this.#page;
  }

  accept(request: IncomingMessage, connection: Duplex, head: Buffer, query: URLSearchParams): void {
    this.#server.handleUpgrade(request, connection, head, (socket) => {
      socket.on('error', () => {});
      if (this.#options.admits(request)) this.#receive(socket, query).catch(() => socket.terminate());
      else socket.close(closeCodes.locked);
    });
  }

  end(): void {
    const last = this.#socket;
    this.#leave();
    last?.close(1001);
  }

  async #receive(socket: WebSocket, query: URLSearchParams): Promise<void> {
    const page = query.get('page') ?? '';
    if (this.#refusal(page, query) === closeCodes.openElsewhere) await heardFrom(this.#socket!);
    const refusal = this.#refusal(page, query);
    if (refusal) socket.close(refusal);
    else if (socket.readyState === WebSocket.OPEN) await this.#welcome(socket, page);
  }

  #refusal(page: string, query: URLSearchParams): number | undefined {
    if (page === this.#page || query.has('takeOver')) return undefined;
    // Another page had the device in between: this one does not know what that has changed.
    if (query.has('again')) return closeCodes.takenOver;
    return this.#socket?.readyState === WebSocket.OPEN ? closeCodes.openElsewhere : undefined;
  }

  async #welcome(socket: WebSocket, page: string): Promise<void> {
    const former = this.#socket;
    this.#leave();
    former?.close(closeCodes.takenOver);
    const isOther = page !== this.#page;
    this.#page = page;
    this.#socket = socket;
    socket.on('message', (data) => {
      const message = String(data);
      if (message === presence) socket.emit(presence);
      else if (this.#socket === socket) void this.#answer(socket, readObject(message) as unknown as Call);
    });
    socket.on('close', () => this.#socket === socket && this.#leave());
    socket.send(JSON.stringify({ id: 0, result: await this.#options.facts() }));
    // The page starts with its facts, while the database opens.
    if (isOther) this.#options.onChange();
  }

  #leave(): void {
    if (this.#socket) this.#options.onLeave();
    this.#socket = undefined;
  }

  async #answer(socket: WebSocket, { id, name, args }: Call): Promise<void> {
    try {
      const call = this.#options.calls[name] as (...args: readonly unknown[]) => Promise<unknown>;
      socket.send(JSON.stringify({ id, result: await call(...args) }));
    } catch (error) {
      socket.send(JSON.stringify({ id, error: packError(error) }));
    }
  }
}

/**
 * Waits until a page says that it is there, or has gone. When a page is reloaded, Firefox may open the new one before it closes
 * the socket of the old one, which no longer answers.
 */
function heardFrom(socket: WebSocket): Promise<unknown> {
  return new Promise((resolve) => {
    socket.once(presence, resolve).once('close', resolve).send(presence);
    setTimeout(resolve, 3000);
  });
}
