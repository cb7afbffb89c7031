import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Device } from '#platform/device.ts';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { pageWithoutBrowser } from '../host/page-without-browser.ts';

/**
 * Runs the built host as its own process and connects a page to it, so that statements take the same way as in the app.
 */
export async function withHost(build: string, measure: (device: Device) => Promise<void>): Promise<void> {
  await withHostProcess(build, async (address) =>
    measure(await connectToHost({ reach: await pageWithoutBrowser(address) })),
  );
}

/** Runs the built host, and passes the address of the app on. Without a folder, it is a new device. */
export async function withHostProcess<T>(
  build: string,
  measure: (address: string) => Promise<T>,
  knownFolder?: string,
): Promise<T> {
  const folder = knownFolder ?? (await mkdtemp(join(tmpdir(), 'tolvanix-bench-')));
  const host = spawn(process.execPath, [join(build, 'main.js')], {
    env: { ...process.env, TOLVANIX_DATA: folder, CI: 'true' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(host, 'exit');
  try {
    let printed = '';
    host.stdout.on('data', (text) => {
      printed += text;
    });
    while (!/http\S+/.test(printed)) {
      if (host.exitCode !== null) throw new Error('The host ended without saying where it is');
      await Promise.race([once(host.stdout, 'data'), ended]);
    }
    const [address = ''] = /http\S+/.exec(printed) ?? [];
    return await measure(address);
  } finally {
    host.kill();
    await ended;
    if (!knownFolder) await rm(folder, { recursive: true, force: true });
  }
}
