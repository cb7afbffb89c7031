// npm run server: runs only the shop server. An app that was started separately uses it, so you can stop it and see
// what the app does.
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from './build.mjs';

await import(pathToFileURL(resolve(await build(), 'shop-server.js')).href);
