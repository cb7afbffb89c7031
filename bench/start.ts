import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { type Browser, chromium } from 'playwright-core';
import { findChromium } from '../scripts/chromium.mjs';
import { withHostProcess } from './host-process.ts';
import { median, report } from './report.ts';

const STARTS = 5;

export async function measureStart(build: string): Promise<void> {
  report(
    'what the browser must load before the first screen, compressed',
    await scriptSize(build),
    'kB',
    350,
  );
  const executablePath = findChromium();
  if (!executablePath) return console.log('  the start was not measured: there is no Chromium here');
  const browser = await chromium.launch({ executablePath });
  const times = [];
  for (let count = 0; count < STARTS; count++) times.push(await timeStart(build, browser));
  await browser.close();
  report('from a cold start to the first screen', median(times), 'ms', 1500);
}

/** The first script with those that the page loads along with it. */
async function scriptSize(build: string): Promise<number> {
  const html = await readFile(join(build, 'page/index.html'), 'utf8');
  const scripts = [...html.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, path]) => path!);
  const sizes = scripts.map(async (path) => gzipSync(await readFile(join(build, 'page', path))).length);
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
}

/** From starting the program on a new device to something that can be pressed, in a browser that is open already. */
async function timeStart(build: string, browser: Browser): Promise<number> {
  const page = await browser.newPage();
  const started = Date.now();
  let shown = 0;
  await withHostProcess(build, async (address) => {
    await page.goto(address);
    await page.waitForFunction(() => document.querySelector('button'));
    shown = await page.evaluate(
      () =>
        new Promise<number>((resolve) => requestAnimationFrame(() => setTimeout(() => resolve(Date.now())))),
    );
  });
  await page.close();
  return shown - started;
}
