import { DeviceLostError } from './device-lost.ts';
import {
  type Answer,
  closeCodes,
  type DeviceFacts,
  devicePath,
  type HostCalls,
  presence,
  unpackError,
} from './protocol.ts';

/** The waiting times before each try to reconnect. */
const RETRY_AFTER_MS = [0, 300, 1000, 3000];

interface Waiting {
  resolve(result: never): void;
  reject(error: Error): void;
}

type Result<K extends keyof HostCalls> = Awaited<ReturnType<HostCalls[K]>>;

interface Options {
  openSocket(path: string): WebSocket;
  takeOver: boolean;
  /** Called when the device is lost, until `reconnect` succeeds. */
  onLost(error: DeviceLostError): void;
}

/** The page's end of the connection. Calls made during a reconnect wait. Those that were under way fail. */
export class HostLink {
  /** Identifies this page when it reconnects, so that it gets its database back as it was. */
  readonly page = crypto.randomUUID();
  readonly #options: Options;
  readonly #waiting = new Map<number, Waiting>();
  #socket: Promise<WebSocket>;
  #lastCall = 0;
  #connection = 0;
  #facts: DeviceFacts | undefined;

  constructor(options: Options) {
    this.#options = options;
    this.#socket = this.#open(options.takeOver ? '&takeOver' : '');
  }

  /** The number of the present connection. What belonged to an earlier one, such as a transaction, is lost. */
  get connection(): number {
    return this.#connection;
  }

  /** Resolves with the facts about the device once the host lets this page in. Rejects if it does not. */
  async ready(): Promise<DeviceFacts> {
    await this.#socket;
    return this.#facts!;
  }

  async reconnect(): Promise<void> {
    this.#socket = this.#open('&again');
    this.#socket.catch(this.#options.onLost);
    await this.#socket;
  }

  async call<K extends keyof HostCalls>(name: K, ...args: Parameters<HostCalls[K]>): Promise<Result<K>> {
    const socket = await this.#socket;
    const id = ++this.#lastCall;
    return new Promise<Result<K>>((resolve, reject) => {
      this.#waiting.set(id, { resolve, reject });
      socket.send(JSON.stringify({ id, name, args }));
    });
  }

  #open(how: '' | '&takeOver' | '&again'): Promise<WebSocket> {
    const socket = this.#options.openSocket(`${devicePath}?page=${this.page}${how}`);
    let accepted = false;
    return new Promise((resolve, reject) => {
      socket.onmessage = ({ data }) => {
        if (data === presence) return socket.send(presence);
        const answer: Answer = JSON.parse(data);
        if (answer.id !== 0) return this.#settle(answer);
        accepted = true;
        this.#facts = answer.result as DeviceFacts;
        resolve(socket);
      };
      socket.onclose = ({ code }) => {
        const error = new DeviceLostError(reasonOf(code));
        if (accepted) this.#drop(error);
        else reject(error);
      };
    });
  }

  #settle({ id, result, error }: Answer): void {
    const waiting = this.#waiting.get(id);
    this.#waiting.delete(id);
    if (error) waiting?.reject(unpackError(error));
    else waiting?.resolve(result as never);
  }

  #drop(error: DeviceLostError): void {
    this.#connection++;
    this.#socket = error.reason === 'gone' ? this.#openAgain() : Promise.reject(error);
    this.#socket.catch(this.#options.onLost);
    for (const { reject } of this.#waiting.values()) reject(error);
    this.#waiting.clear();
  }

  async #openAgain(): Promise<WebSocket> {
    let failure = new DeviceLostError('gone');
    for (const delay of RETRY_AFTER_MS) {
      await new Promise((resolve) => setTimeout(resolve, delay));
      try {
        return await this.#open('&again');
      } catch (error) {
        if (error instanceof DeviceLostError) failure = error;
        if (failure.reason !== 'gone') break;
      }
    }
    throw failure;
  }
}

function reasonOf(code: number): DeviceLostError['reason'] {
  if (code === closeCodes.openElsewhere) return 'openElsewhere';
  if (code === closeCodes.locked) return 'locked';
  return code === closeCodes.takenOver ? 'takenOver' : 'gone';
}
