import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { type Browser, chromium, type Page } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { findTestBrowser } from '../scripts/chromium.mjs';

export const hasBrowser = findTestBrowser() !== undefined;

export interface RunningApp {
  readonly address: string;
  readonly process: ChildProcess;
}

/** Runs `npm start` on a data folder, with a shop server of its own unless told of one, as on another platform if wanted. Ends with the test. */
export async function runApp(dataFolder: string, shopServer = '', platform = ''): Promise<RunningApp> {
  const process = spawn(globalThis.process.execPath, ['scripts/start.mjs'], {
    env: {
      ...globalThis.process.env,
      TOLVANIX_DATA: dataFolder,
      TOLVANIX_SERVER_PORT: '0',
      TOLVANIX_PRINTER_PORT: '0',
      TOLVANIX_SERVER: shopServer,
      TOLVANIX_PLATFORM: platform,
      // A year of work takes its time to arrive.
      TOLVANIX_NEW_SHOP: '1',
    },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  onTestFinished(() => stop(process, 'SIGTERM'));
  for await (const output of process.stdout) {
    const address = /http:\S+/.exec(String(output))?.[0];
    if (address) return { address, process };
  }
  throw new Error('The app ended without saying where it is');
}

export async function stop(process: ChildProcess, signal: NodeJS.Signals): Promise<void> {
  if (process.exitCode !== null || process.signalCode !== null) return;
  process.kill(signal);
  await once(process, 'exit');
}

let browser: Promise<Browser> | undefined;

/** One for all test files of a process, with which it ends: starting it takes longer than many a test. */
export function sharedBrowser(): Promise<Browser> {
  browser ??= chromium.launch({ executablePath: findTestBrowser() });
  return browser;
}

/** Opens an address as in a browser of its own: its window shares no data with others, and ends with the test. */
export async function openInBrowser(address: string, width = 1280): Promise<Page> {
  const window = await (await sharedBrowser()).newContext({ viewport: { width, height: 800 } });
  const page = await window.newPage();
  onTestFinished(async ({ task }) => {
    // What fails on a loaded machine only may not do so again for days.
    if (task.result?.state === 'fail')
      process.stderr.write(`${await page.locator('body').innerText().catch(String)}\n`);
    await window.close();
  });
  // A busy machine takes longer over the first copy of a shop than the half minute that a step has by itself.
  page.setDefaultTimeout(120_000);
  await page.goto(address);
  return page;
}
