// npm start: installs and builds what is missing, then runs the app on this machine, with a shop server to talk to.
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from './build.mjs';
import { install } from './install.mjs';
import { runShopServer } from './shop-server.mjs';

process.chdir(join(import.meta.dirname, '..'));
install();
const folder = await build();
process.env.TOLVANIX_SERVER ||= (await runShopServer(folder)) ?? '';
await import(pathToFileURL(resolve(folder, 'main.js')).href);
