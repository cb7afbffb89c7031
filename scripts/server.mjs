// npm run server: the shop server alone. An app started beside it talks to it, and can be watched losing it.
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from './build.mjs';
import { prepare } from './prepare.mjs';

prepare();
await import(pathToFileURL(resolve(await build(), 'shop-server.js')).href);
