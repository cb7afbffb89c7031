// npm run bench: how fast the app is on this machine, one line a measurement.
import { build } from './build.mjs';
import { prepare } from './prepare.mjs';

prepare();
const folder = await build();
const { runnerImport } = await import('vite');
const { module } = await runnerImport('./bench/main.ts', { logLevel: 'error' });
await module.runBenchmarks(folder);
process.exit();
