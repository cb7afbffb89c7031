import { createHmac, randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { secretHeader } from '#platform/host/protocol.ts';
import { sameText } from './same-text.ts';

export const newSecret = () => randomBytes(32).toString('base64url');

/** An address that others may see later, such as in a browser's history. It admits one browser, once. */
export function addressForOnce(address: string): string {
  const { origin, searchParams } = new URL(address);
  return `${origin}/?open=${passOf(newSecret(), searchParams.get('open') ?? '')}`;
}

function passOf(name: string, secret: string): string {
  return `${name}.${createHmac('sha256', secret).update(name).digest('base64url')}`;
}

/**
 * Distinguishes the app's own page from everything else that can reach this port: other programs, other users, and any web
 * page in the same browser.
 */
export class Door {
  readonly #secret: string;
  readonly #port: number;
  readonly #usedPasses = new Set<string>();
  readonly #onPass: () => void;

  /** `onPass` is told when an address for once has been used. */
  constructor(secret: string, port: number, onPass: () => void) {
    this.#secret = secret;
    this.#port = port;
    this.#onPass = onPass;
  }

  /** Opens the app in a browser that has not been admitted yet. */
  get address(): string {
    return `${this.#origin}/?open=${this.#secret}`;
  }

  /** Whether a request may come from the app's own page, or opens it. */
  isOwn({ headers, method }: IncomingMessage): boolean {
    // A foreign site can point a name of its own at this machine.
    if (`http://${headers.host}` !== this.#origin) return false;
    if (headers.origin !== undefined && headers.origin !== this.#origin) return false;
    const opensPage = method === 'GET' && headers['sec-fetch-dest'] === 'document';
    return opensPage || !/^(same|cross)-site$/.test(String(headers['sec-fetch-site']));
  }

  /** Whether a request contains the secret. A socket cannot have headers of its own, so it sends the secret as its protocol. */
  admits({ headers }: IncomingMessage): boolean {
    return sameText(String(headers[secretHeader] ?? headers['sec-websocket-protocol']), this.#secret);
  }

  /** The secret for a page that is opened with an admitting address, which it must show from then on. */
  secretFor(request: IncomingMessage): string | undefined {
    const given = targetOf(request).query.get('open') ?? '';
    return sameText(given, this.#secret) || this.#takePass(given) ? this.#secret : undefined;
  }

  #takePass(pass: string): boolean {
    const isNew =
      !this.#usedPasses.has(pass) && sameText(pass, passOf(pass.split('.')[0] ?? '', this.#secret));
    if (!isNew) return false;
    this.#usedPasses.add(pass);
    this.#onPass();
    return true;
  }

  get #origin(): string {
    return `http://127.0.0.1:${this.#port}`;
  }
}

/** The path and query of a request. Unlike `new URL`, this works for any text. */
export function targetOf({ url = '/' }: IncomingMessage): { path: string; query: URLSearchParams } {
  const [path = '/', query] = url.split('?');
  return { path, query: new URLSearchParams(query) };
}
