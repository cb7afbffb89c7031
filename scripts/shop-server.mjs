import { fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';

/** Runs a built shop server until this process ends, and returns its address. */
export async function runShopServer(folder, options) {
  const server = fork(join(folder, 'shop-server.js'), options);
  const [address] = await Promise.race([once(server, 'message'), once(server, 'exit').then(() => [])]);
  server.unref();
  server.channel?.unref();
  return address;
}
