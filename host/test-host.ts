import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { pageWithoutBrowser } from './page-without-browser.ts';
import { type Host, listenHere, startHost } from './start-host.ts';

/** A folder that is deleted after the test. */
export async function testFolder(): Promise<string> {
  const path = await mkdtemp(join(tmpdir(), 'tolvanix-'));
  onTestFinished(() => rm(path, { recursive: true, force: true }));
  return path;
}

/** A host with an empty page, which is stopped after the test. */
export async function testHost(dataFolder?: string): Promise<Host & { dataFolder: string }> {
  const folder = dataFolder ?? (await testFolder());
  const server = await listenHere();
  const page = {
    files: (_request: unknown, _response: unknown, next: () => void) => next(),
    html: async () => '<html lang="fr"><head></head></html>',
  };
  const host = await startHost({ server, page, dataFolder: folder, home: folder, memorySecurity: false });
  onTestFinished(async () => {
    await host.close();
    server.close();
    server.closeAllConnections();
  });
  return { ...host, dataFolder: folder };
}

/** Opens the app's page, like another browser window. */
export async function openPage(
  host: Pick<Host, 'address'>,
  options: Parameters<typeof connectToHost>[0] = {},
) {
  return connectToHost({ ...options, reach: await pageWithoutBrowser(host.address) });
}
