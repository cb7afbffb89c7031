// npm run dev: the app with live reload. A change of the page shows at once, one of the host or
// the shop server starts them again.
import { fork } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { basename } from 'node:path';
import { createServer as createVite } from 'vite';

/**
 * Made once and passed to Vite and to each new host, so the address and the live reload connection
 * outlast a restart of the host.
 */
const server = createServer();
const secret = randomBytes(32).toString('base64url');
const vite = await createVite({ appType: 'custom', server: { middlewareMode: true, hmr: { server } } });

const page = {
  files: vite.middlewares,
  // `/gallery.html` gives that file, while a path such as `/cases/7` gives `index.html`.
  async html(path) {
    const file = path.endsWith('.html') ? basename(path) : 'index.html';
    return vite.transformIndexHtml(path, await readFile(file, 'utf8'));
  },
};

/**
 * Read before `start` writes its own shop server's address into the same variable. Read inside
 * `start`, that address would look like another server at the first restart, and no new shop
 * server would start.
 */
const { TOLVANIX_SERVER: otherServer, TOLVANIX_NEW_SHOP: isNewShop } = process.env;
let host;
let shopServer;
async function start() {
  // If the new code does not load, the old processes keep running.
  const { startHost } = await vite.ssrLoadModule('/host/start-host.ts');
  const { startShopServer } = await vite.ssrLoadModule('/server/start-shop-server.ts');
  await shopServer?.close();
  if (!otherServer) {
    shopServer = await startShopServer({ hasHistory: !isNewShop });
    process.env.TOLVANIX_SERVER = shopServer.address;
  }
  await host?.close();
  host = await startHost({ server, secret, page });
}

const { listenHere } = await vite.ssrLoadModule('/host/start-host.ts');
const { howToSignIn } = await vite.ssrLoadModule('/server/sample/how-to-sign-in.ts');
const { showAddress } = await vite.ssrLoadModule('/host/show-address.ts');
await listenHere(server);
try {
  await start();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.once(signal, () => void host.close().finally(() => process.exit()));
}
console.log(howToSignIn(shopServer ?? { runsHere: false }));
await showAddress(host.address);
fork('scripts/run-source.mjs', ['/printer/main.ts']);

/**
 * Restarts wait in this chain, so two quick changes never run `start` at the same time. The
 * `catch` at its end keeps a failed restart from blocking the next one.
 */
let restarting = Promise.resolve();
vite.watcher.on('change', (file) => {
  // Files that the host and the shop server have not loaded need no restart.
  if (!vite.environments.ssr.moduleGraph.getModulesByFile(file)) return;
  restarting = restarting
    .then(start)
    .then(() => vite.environments.client.hot.send({ type: 'full-reload' }))
    .catch((error) => console.error(error));
});
