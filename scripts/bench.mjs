// npm run bench: how fast the app is on this machine, one line a measurement.
import { join } from 'node:path';
import { build } from './build.mjs';
import { install } from './install.mjs';

process.chdir(join(import.meta.dirname, '..'));
install();
const folder = await build();
const { runnerImport } = await import('vite');
const { module } = await runnerImport('./bench/main.ts', { logLevel: 'error' });
await module.runBenchmarks(folder);
process.exit();
