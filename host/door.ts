import { createHmac, randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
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

  /** Whether a request comes from the page, or from somebody who was given the address. */
  admits(request: IncomingMessage): boolean {
    const { headers, method } = request;
    // Another name for this machine may have been pointed here by a foreign site.
    if (`http://${headers.host}` !== this.#origin) return false;
    if (headers.origin !== undefined && headers.origin !== this.#origin) return false;
    const opensPage = method === 'GET' && headers['sec-fetch-dest'] === 'document';
    // Pages on other ports of this machine count as the same site, and send the cookie.
    if (!opensPage && /^(same|cross)-site$/.test(String(headers['sec-fetch-site']))) return false;
    const given = targetOf(request).query.get('open') ?? '';
    const secrets = [given, this.#cookieOf(headers.cookie)];
    return secrets.some((secret) => sameText(secret, this.#secret)) || this.#takePass(given);
  }

  /** Lets the browser in from now on. */
  letIn(response: ServerResponse): void {
    response.setHeader('set-cookie', `${this.#cookie}=${this.#secret}; Path=/; HttpOnly; SameSite=Strict`);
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

  /** Cookies are shared by all ports of a machine, so the name tells whose it is. */
  get #cookie(): string {
    return `tolvanix-${this.#port}`;
  }

  #cookieOf(header = ''): string {
    const pairs = header.split('; ').map((pair) => pair.split('='));
    return pairs.find(([name]) => name === this.#cookie)?.[1] ?? '';
  }
}

/** What a request is for. Unlike a URL, it can be had of any text. */
export function targetOf({ url = '/' }: IncomingMessage): { path: string; query: URLSearchParams } {
  const [path = '/', query] = url.split('?');
  return { path, query: new URLSearchParams(query) };
}
