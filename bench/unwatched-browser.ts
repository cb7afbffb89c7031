import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cp, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findChromium } from '../scripts/chromium.mjs';

interface Unwatched {
  /** A copy of the build whose page reports when the awaited element appears. */
  readonly build: string;
  /** Opens the app in a tab. Resolves to the time when the element appeared. */
  readonly timeShown: (address: string) => Promise<number>;
}

/**
 * Opens pages without a driver. Playwright listens to every page it opens, which makes the start take half as long
 * again.
 */
export async function withUnwatchedBrowser<T>(
  build: string,
  awaited: string,
  measure: (unwatched: Unwatched) => Promise<T>,
): Promise<T> {
  const listener = createServer().listen(0, '127.0.0.1');
  await once(listener, 'listening');
  const telling = `${build}-telling`;
  await cp(build, telling, { recursive: true });
  await addTo(join(telling, 'page/index.html'), probe(awaited, (listener.address() as AddressInfo).port));

  try {
    return await withBrowserProcess((browser) => {
      const tabs = `${browser}/json`;
      const timeShown = async (address: string) => {
        const told = once(listener, 'request', { signal: AbortSignal.timeout(60_000) });
        const tab = await fetch(`${tabs}/new?${encodeURIComponent(address)}`, { method: 'PUT' });
        const { id } = (await tab.json()) as { id: string };
        const [{ url }, response] = (await told) as [IncomingMessage, ServerResponse];
        response.end();
        await fetch(`${tabs}/close/${id}`);
        return Number(url?.slice(1));
      };
      return measure({ build: telling, timeShown });
    });
  } finally {
    listener.close();
    await rm(telling, { recursive: true });
  }
}

/** Runs a separate browser, and passes on the address by which it can be controlled. */
export async function withBrowserProcess<T>(use: (address: string) => Promise<T>): Promise<T> {
  const profile = await mkdtemp(join(tmpdir(), 'tolvanix-browser-'));
  // Without a page, it opens its own first one, which sometimes never lets itself be controlled.
  const words = [...flags, `--user-data-dir=${profile}`, 'about:blank'];
  const browser = spawn(findChromium() ?? 'chromium', words, {
    stdio: ['ignore', 'ignore', 'pipe'],
  });
  const ended = once(browser, 'exit');
  try {
    return await use(`http://127.0.0.1:${await portOf(browser.stderr)}`);
  } finally {
    browser.kill();
    await ended;
    await rm(profile, { recursive: true, force: true, maxRetries: 5 });
  }
}

const flags = [
  '--headless',
  '--disable-gpu',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--remote-debugging-port=0',
  // Chromium does not run as root otherwise.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
];

/** Runs in the page. Reports once the frame with the awaited element is drawn. */
function probe(awaited: string, port: number): string {
  return `<script>
    (function look() {
      if (!document.querySelector('${awaited}')) return requestAnimationFrame(look);
      setTimeout(() => navigator.sendBeacon('http://127.0.0.1:${port}/' + Date.now()));
    })();
  </script>`;
}

async function addTo(file: string, script: string): Promise<void> {
  const html = await readFile(file, 'utf8');
  await writeFile(
    file,
    html.replace('</head>', () => `${script}</head>`),
  );
}

async function portOf(output: AsyncIterable<unknown>): Promise<string> {
  let printed = '';
  for await (const text of output) {
    printed += text;
    const port = /ws:\/\/127\.0\.0\.1:(\d+)/.exec(printed)?.[1];
    if (port) return port;
  }
  throw new Error(`The browser did not start: ${printed}`);
}
