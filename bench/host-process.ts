import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Device } from '#platform/device.ts';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { pageWithoutBrowser } from '../host/page-without-browser.ts';

/** The built host as a process of its own, with a page connected to it: the way every statement of the app goes. */
export async function withHost(build: string, measure: (device: Device) => Promise<void>): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
  const host = spawn(process.execPath, [join(build, 'main.js')], {
    env: { ...process.env, TOLVANIX_DATA: folder, CI: 'true' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  try {
    let printed = '';
    host.stdout.on('data', (text) => {
      printed += text;
    });
    while (!/http\S+/.test(printed)) await once(host.stdout, 'data');
    const [address = ''] = /http\S+/.exec(printed) ?? [];
    await measure(await connectToHost({ reach: await pageWithoutBrowser(address) }));
  } finally {
    const ended = once(host, 'exit');
    host.kill();
    await ended;
    await rm(folder, { recursive: true, force: true });
  }
}
