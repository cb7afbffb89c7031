import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';
import { listenHere } from '../host/start-host.ts';
import { testFolder } from '../host/test-host.ts';
import { startShopServer } from './start-shop-server.ts';

async function start(folder: string, port = 0) {
  const server = await startShopServer({ folder, port });
  onTestFinished(server.close);
  return server;
}

it('runs once on a folder, whatever port is asked for', async () => {
  const folder = await testFolder();
  expect((await start(folder)).address).toBe((await start(folder)).address);
});

it('never takes a stranger on its port for itself', async () => {
  const stranger = await listenHere();
  onTestFinished(() => void stranger.close());
  const { port } = stranger.address() as AddressInfo;
  const { address } = await start(await testFolder(), port);
  expect(address).not.toContain(`:${port}`);
  expect((await fetch(`${address}/api/v1/me`)).status).toBe(401);
});
