import { WebSocket as Socket } from 'ws';
import type { Reach } from '#platform/host/connect-to-host.ts';
import { factsElementId } from '#platform/host/protocol.ts';

/**
 * Opens the app's address as a browser would, for tests and measurements.
 *
 *     const device = await connectToHost({ reach: await pageWithoutBrowser(host.address) });
 */
export async function pageWithoutBrowser(address: string): Promise<Reach> {
  const { origin, host } = new URL(address);
  const opened = await fetch(address, { headers: { accept: 'text/html' } });
  const cookie = opened.headers.get('set-cookie')?.split(';')[0] ?? '';
  const facts = new RegExp(`id="${factsElementId}">(.*?)</script>`).exec(await opened.text())?.[1] ?? '{}';
  return {
    facts: JSON.parse(facts),
    openSocket(path) {
      const socket = new Socket(`ws://${host}${path}`, { headers: { cookie, origin } });
      // A browser only closes it.
      return socket.on('error', () => {}) as unknown as WebSocket;
    },
    fetch: (path, init) =>
      fetch(`${origin}${path}`, { ...init, headers: { ...init?.headers, cookie, origin } }),
  };
}
