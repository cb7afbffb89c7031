// npm run soak [count] [seed]: random histories of two devices and the shop server, as many as asked.
import { prepare } from './prepare.mjs';

prepare();
const [count = 1000, seed = Date.now() % 1_000_000] = process.argv.slice(2).map(Number);
const { createServer } = await import('vite');
// People work with the app's own functions, some of which stand beside its screens and their styles.
const server = await createServer({
  appType: 'custom',
  logLevel: 'error',
  server: { middlewareMode: true, ws: false, watch: null },
});
const { soak } = await server.ssrLoadModule('/server/testing/soak.ts');
process.exit((await soak(count, seed)) ? 0 : 1);
