// npm start: installs and builds what is missing, then runs the app on this machine.
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from './build.mjs';
import { install } from './install.mjs';

process.chdir(join(import.meta.dirname, '..'));
install();
const folder = await build();
// The shop server starts here, before the host.
await import(pathToFileURL(resolve(folder, 'main.js')).href);
