import { createHmac, randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { secretHeader } from '#platform/host/protocol.ts';
import { sameText } from './same-text.ts';

export const newSecret = () => randomBytes(32).toString('base64url');

/** The app's address for a command line, which every user of this machine can read: it lets in one browser, once. */
export function addressForOnce(address: string): string {
  const { origin, searchParams } = new URL(address);
  return `${origin}/?open=${passOf(newSecret(), searchParams.get('open') ?? '')}`;
}

function passOf(name: string, secret: string): string {
  return `${name}.${createHmac('sha256', secret).update(name).digest('base64url')}`;
}

/**
 * Tells the app's own page from everything else that can reach a port of this machine: other programs, other users,
 * and any web page in the same browser.
 */
export class Door {
  readonly #secret: string;
  readonly #port: number;
  readonly #usedPasses = new Set<string>();

  constructor(secret: string, port: number) {
    this.#secret = secret;
    this.#port = port;
  }

  /** Opens the app in a browser that has not been here. */
  get address(): string {
    return `${this.#origin}/?open=${this.#secret}`;
  }

  /** Whether a request can come from the app's own page, or opens it. */
  isOwn({ headers, method }: IncomingMessage): boolean {
    // Another name for this machine may have been pointed here by a foreign site.
    if (`http://${headers.host}` !== this.#origin) return false;
    if (headers.origin !== undefined && headers.origin !== this.#origin) return false;
    const opensPage = method === 'GET' && headers['sec-fetch-dest'] === 'document';
    return opensPage || !/^(same|cross)-site$/.test(String(headers['sec-fetch-site']));
  }

  /** Whether a request shows the secret. A socket can have no header of its own, and names it as its protocol. */
  admits({ headers }: IncomingMessage): boolean {
    return sameText(String(headers[secretHeader] ?? headers['sec-websocket-protocol']), this.#secret);
  }

  /** What the page is told to show from now on, where it is opened by an address that lets in. */
  secretFor(request: IncomingMessage): string | undefined {
    const given = targetOf(request).query.get('open') ?? '';
    return sameText(given, this.#secret) || this.#takePass(given) ? this.#secret : undefined;
  }

  #takePass(pass: string): boolean {
    const isNew =
      !this.#usedPasses.has(pass) && sameText(pass, passOf(pass.split('.')[0] ?? '', this.#secret));
    if (isNew) this.#usedPasses.add(pass);
    return isNew;
  }

  get #origin(): string {
    return `http://127.0.0.1:${this.#port}`;
  }
}

/** What a request is for. Unlike a URL, it can be had of any text. */
export function targetOf({ url = '/' }: IncomingMessage): { path: string; query: URLSearchParams } {
  const [path = '/', query] = url.split('?');
  return { path, query: new URLSearchParams(query) };
}
