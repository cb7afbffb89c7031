import { chromium, type Page } from 'playwright-core';
import { preview } from 'vite';
import { onTestFinished } from 'vitest';
import { buildGallery } from '../scripts/build.mjs';
import { findTestBrowser } from '../scripts/chromium.mjs';
import { sharedBrowser } from './run-app.ts';

/** Shows the samples of a component, built like the app, until the test ends. A browser with arguments is its own. */
export async function openGallery(only: string, browserArguments?: string[]): Promise<Page> {
  const outDir = await buildGallery();
  const server = await preview({ build: { outDir }, preview: { port: 0 } });
  onTestFinished(() => server.close());
  const browser = browserArguments
    ? await chromium.launch({ executablePath: findTestBrowser(), args: browserArguments })
    : await sharedBrowser();
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  onTestFinished(() => (browserArguments ? browser.close() : page.close()));
  await page.goto(new URL(`/gallery.html?only=${only}`, server.resolvedUrls?.local[0]).href);
  return page;
}
