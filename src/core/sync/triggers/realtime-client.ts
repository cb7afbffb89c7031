import type { ApiClient } from '#core/api/api-client.ts';
import { isOutOfReach } from '#core/api/api-error.ts';
import { dataIn } from '#core/api/own-answer.ts';
import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';

const LONGEST_WAIT_MS = 30_000;
/** The server offers no channel, or not to this member. Asking more often would not change that. */
const LONG_RETRY_MS = 15 * 60_000;
/** After how much silence the server is asked whether it is still there, unless it names another time. */
const USUAL_SILENCE_MS = 120_000;
const LONGEST_ANSWER_MS = 30_000;
/** A server that can be reached has greeted by then. Some networks let a channel open and carry nothing over it. */
const LONGEST_GREETING_MS = 10_000;

interface Options {
  readonly api: ApiClient;
  /** The shop has something new, up to this version if the server names one. */
  readonly onNudge: (latestVersion?: number) => void;
  /** The channel has opened or closed: often the first sign that the server is back, or gone. */
  readonly onChange: (isOpen: boolean) => void;
  /** The server does not answer: the line may be dead. */
  readonly onSilence: () => void;
  readonly openSocket: (url: string) => WebSocket;
}

/**
 * Tells the app at once when another device changed something. It only saves waiting, as each sync pass brings the same. So
 * failures are retried later, without a message.
 */
export class RealtimeClient {
  readonly #options: Options;
  /**
   * The server's settings for the channel. They are asked for with each connection, as the next member may belong to another
   * shop.
   */
  #config: JsonObject | undefined;
  #socket: WebSocket | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #silence: ReturnType<typeof setTimeout> | undefined;
  #longestSilence = USUAL_SILENCE_MS;
  #wanted = false;
  #attempts = 0;

  constructor(options: Options) {
    this.#options = options;
  }

  connect(): void {
    if (this.#wanted) return;
    this.#wanted = true;
    void this.#open();
  }

  disconnect(): void {
    this.#wanted = false;
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#close();
  }

  async #open(): Promise<void> {
    const config = await this.#fetchConfig();
    if (!this.#wanted || this.#socket) return;
    try {
      const address = config && socketUrl(config);
      if (!address) return this.#reconnect(config && LONG_RETRY_MS);
      this.#config = config;
      this.#listen(this.#options.openSocket(address));
    } catch {
      this.#reconnect();
    }
  }

  async #fetchConfig(): Promise<JsonObject | undefined> {
    return this.#options.api.call({ path: '/api/v1/sync/realtime', read: dataIn }).catch((error: unknown) => {
      if (isOutOfReach(error)) this.#options.onSilence();
      return undefined;
    });
  }

  #listen(socket: WebSocket): void {
    this.#socket = socket;
    this.#silence = setTimeout(() => this.#giveUp(), LONGEST_GREETING_MS);
    socket.onmessage = ({ data }) => {
      if (socket !== this.#socket) return;
      this.#receive(socket, data);
      this.#watchSilence(socket);
    };
    socket.onclose = () => {
      if (socket !== this.#socket) return;
      this.#close();
      if (this.#attempts === 0) this.#options.onChange(false);
      this.#reconnect();
    };
  }

  /** After a silence, asks the server whether it is still there. */
  #watchSilence(socket: WebSocket): void {
    clearTimeout(this.#silence);
    if (socket !== this.#socket) return;
    this.#silence = setTimeout(() => {
      this.#silence = setTimeout(() => this.#giveUp(), LONGEST_ANSWER_MS);
      socket.send(JSON.stringify({ event: 'pusher:ping', data: {} }));
    }, this.#longestSilence);
  }

  #giveUp(): void {
    this.#close();
    this.#options.onSilence();
    this.#reconnect();
  }

  #receive(socket: WebSocket, frame: unknown): void {
    const message = parse(frame);
    const payload = parse(message?.data) ?? {};
    const version = payload.latest_version;
    switch (message?.event) {
      case 'pusher:connection_established':
        this.#attempts = 0;
        this.#longestSilence = Number(payload.activity_timeout) * 1000 || USUAL_SILENCE_MS;
        this.#options.onChange(true);
        void this.#subscribe(socket, payload.socket_id);
        break;
      case 'pusher:ping':
        socket.send(JSON.stringify({ event: 'pusher:pong', data: {} }));
        break;
      case 'pusher_internal:subscription_succeeded':
        // While the channel was closed, nobody announced the changes of others.
        this.#options.onNudge();
        break;
      case this.#config?.event ?? 'sync.nudge':
        this.#options.onNudge(typeof version === 'number' ? Math.trunc(version) : undefined);
    }
  }

  async #subscribe(socket: WebSocket, socketId: unknown): Promise<void> {
    const { channel, auth_endpoint: endpoint } = this.#config ?? {};
    const path = typeof endpoint === 'string' ? endpoint : '/api/v1/broadcasting/auth';
    const body = { socket_id: socketId, channel_name: channel };
    const read = (answer: unknown) => required(asObject(answer), 'auth', 'text');
    try {
      const auth = await this.#options.api.call({ method: 'POST', path, body, read });
      if (socket === this.#socket)
        socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { auth, channel } }));
    } catch (error) {
      if (socket !== this.#socket) return;
      this.#close();
      this.#reconnect(isOutOfReach(error) ? undefined : LONG_RETRY_MS);
    }
  }

  #reconnect(delay = Math.min(1000 * 2 ** this.#attempts, LONGEST_WAIT_MS)): void {
    if (!this.#wanted || this.#timer) return;
    this.#attempts++;
    this.#timer = setTimeout(
      () => {
        this.#timer = undefined;
        void this.#open();
      },
      delay + Math.random() * 500,
    );
  }

  #close(): void {
    const socket = this.#socket;
    this.#socket = undefined;
    clearTimeout(this.#silence);
    socket?.close();
  }
}

/** Where the channel is, when the server offers one. */
function socketUrl({ enabled, key, host, port, scheme, channel }: JsonObject): string | undefined {
  if (enabled !== true || ![key, host, channel].every((part) => typeof part === 'string' && part !== ''))
    return undefined;
  const plain = scheme === 'http';
  const address = new URL(`${plain ? 'ws' : 'wss'}://${host}:${Number(port ?? (plain ? 80 : 443))}`);
  address.pathname = `/app/${key}`;
  address.search = new URLSearchParams({ protocol: '7', client: 'tolvanix', version: 'tvx-1' }).toString();
  return address.href;
}

/** An object, given as such or as JSON text. */
function parse(value: unknown): JsonObject | undefined {
  if (isJsonObject(value)) return value;
  try {
    const parsed: unknown = JSON.parse(String(value));
    return isJsonObject(parsed) ? parsed : undefined;
  } catch {
    return undefined;
  }
}
