// npm start: installs and builds what is missing, then runs the app on this machine, with a shop server to talk to and a
// printer to try it with.
import { fork } from 'node:child_process';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from './build.mjs';
import { runShopServer } from './shop-server.mjs';

const folder = await build();
process.env.TOLVANIX_SERVER ||= (await runShopServer(folder)) ?? '';
await import(pathToFileURL(resolve(folder, 'main.js')).href);
fork(join(folder, 'printer.js'));
