import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { createServer } from 'vite';
import { measure, medianOf } from './report.ts';

/** Runs in the page, because it needs a canvas and fonts. Each line of the document has a detail below it. */
const timeInvoice = (language: string) => `(async () => {
  const { printablePdf } = await import('/src/printing/pdf/printable-pdf.ts');
  const { someDocument } = await import('/src/printing/testing/some-document.ts');
  const started = performance.now();
  await printablePdf(someDocument({ language: '${language}', size: 'a4', lines: 100 }));
  return performance.now() - started;
})()`;

/** Measures documents that a customer at the counter waits for. */
export async function measurePaper(_build: string, browser: Browser): Promise<void> {
  const cacheDir = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
  const server = await createServer({
    cacheDir,
    logLevel: 'error',
    server: { port: 0, hmr: false, watch: null },
  });
  await server.listen();
  const page = await browser.newPage();
  page.setDefaultTimeout(120_000);
  await page.goto(new URL('/gallery.html?only=spinner', server.resolvedUrls?.local[0]).href);
  for (const [name, language] of [
    ['French', 'fr'],
    ['Arabic', 'ar'],
  ] as const) {
    await measure(`an invoice of 100 lines in ${name}, as a PDF`, [500, 'ms'], () =>
      medianOf(5, () => page.evaluate<number>(timeInvoice(language))),
    );
  }
  await page.close();
  await server.close();
  await rm(cacheDir, { recursive: true, force: true });
}
