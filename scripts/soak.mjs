// npm run soak [count] [seed]: random histories of two devices and the shop server, as many as asked.
import { prepare } from './prepare.mjs';

prepare();
const [count = 1000, seed = Date.now() % 1_000_000] = process.argv.slice(2).map(Number);
const { runnerImport } = await import('vite');
const { module } = await runnerImport('./server/testing/soak.ts', { logLevel: 'error' });
process.exit((await module.soak(count, seed)) ? 0 : 1);
