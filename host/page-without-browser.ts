import { WebSocket as Socket } from 'ws';
import type { Reach } from '#platform/host/connect-to-host.ts';
import { secretElementId, secretHeader } from '#platform/host/protocol.ts';

/**
 * Opens the app's address like a browser, for tests and measurements.
 *
 *     const device = await connectToHost({ reach: await pageWithoutBrowser(host.address) });
 */
export async function pageWithoutBrowser(address: string): Promise<Reach> {
  const { origin, host } = new URL(address);
  const html = await (await fetch(address, { headers: { accept: 'text/html' } })).text();
  const secret = new RegExp(`id="${secretElementId}" content="(.*?)"`).exec(html)?.[1] ?? 'none';
  return {
    openSocket(path) {
      const socket = new Socket(`ws://${host}${path}`, secret, { headers: { origin } });
      // Like a browser, which only closes the socket after an error.
      return socket.on('error', () => {}) as unknown as WebSocket;
    },
    fetch: (path, init) =>
      fetch(`${origin}${path}`, { ...init, headers: { ...init?.headers, origin, [secretHeader]: secret } }),
  };
}
