// Takes screenshots of the component gallery: French light and Arabic dark, on a phone, a tablet and a desktop.
//   node scripts/look.mjs [word in the file's path] [folder for the pictures]
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { createServer } from 'vite';
import { findChromium } from './chromium.mjs';

const [only = '', folder = 'dist/look'] = process.argv.slice(2);
mkdirSync(folder, { recursive: true });

// A separate cache, because filling it together with another server would give the page two copies of React.
const cacheDir = mkdtempSync(join(tmpdir(), 'look-'));
const server = await createServer({
  cacheDir,
  logLevel: 'error',
  server: { port: 0, hmr: false, watch: null },
});
await server.listen();
const { port } = server.httpServer.address();
const browser = await chromium.launch({ executablePath: findChromium() });
for (const [lang, theme] of [
  ['fr', 'light'],
  ['ar', 'dark'],
]) {
  for (const width of [390, 768, 1440]) {
    const page = await browser.newPage({ viewport: { width, height: 900 } });
    page.on('pageerror', (error) => console.error(error.stack ?? error.message));
    page.on('console', (message) => message.type() === 'error' && console.error(message.text()));
    await page.goto(`http://localhost:${port}/gallery.html?lang=${lang}&theme=${theme}&only=${only}`);
    await page.waitForSelector('main');
    await page.evaluate(() => document.fonts.ready);
    const overflow = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth);
    const file = join(folder, `${only || 'all'}-${lang}-${width}.png`.replaceAll('/', '-'));
    await page.screenshot({ path: file, fullPage: true });
    console.log(file, overflow > 0 ? `(${overflow} px too wide)` : '');
    await page.close();
  }
}
await browser.close();
await server.close();
rmSync(cacheDir, { recursive: true, force: true });
