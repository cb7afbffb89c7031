import { chromium, type Page } from 'playwright-core';
import { build, preview } from 'vite';
import { onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { findChromium } from '../scripts/chromium.mjs';

/** Shows the samples of a component, built like the app, in a browser of its own. Both end with the test. */
export async function openGallery(only: string, browserArguments: string[] = []): Promise<Page> {
  const outDir = await testFolder();
  const built = { outDir, minify: false, rolldownOptions: { input: 'gallery.html' } } as const;
  await build({ logLevel: 'error', build: built });
  const server = await preview({ build: { outDir }, preview: { port: 0 } });
  onTestFinished(() => server.close());
  const browser = await chromium.launch({ executablePath: findChromium(), args: browserArguments });
  onTestFinished(() => browser.close());
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.goto(new URL(`/gallery.html?only=${only}`, server.resolvedUrls?.local[0]).href);
  return page;
}
