/*
 * Uploads and imports a file of customers through the API of a busy shop, while the same device
 * keeps asking for its notifications. The order of the measurements matters: the first leaves the
 * checked job that the second runs, and the third only reports the longest wait that the second
 * has collected.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { apiBaseUrlProvider, apiClientProvider } from '#core/api/api-client-provider.ts';
import { sqlEngineProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { customerFile } from '../server/testing/customer-file.ts';
import { fileImporter, type ImportAnswer } from '../server/testing/file-importer.ts';
import { signIn } from '../server/testing/sign-in.ts';
import { measure, timed } from './report.ts';
import { withBusyShop } from './run-busy-shop.ts';

/** The most rows that a file may have. */
const ROWS = 20_000;

/** Measures the import of ten years of customers while others are working. */
export async function measureImports(build: string): Promise<void> {
  await withBusyShop(build, 1_000, async (address) => {
    // A device without an app: it needs only the address of the server and a database, which is
    // kept in memory and leaves no file.
    const device = new Container([
      override(apiBaseUrlProvider, () => address),
      override(sqlEngineProvider, () => openSqlCipher({ file: ':memory:', memorySecurity: false })),
    ]);
    await signIn(device, 'owner');
    const { upload, check, run } = fileImporter(device);
    const { bytes } = customerFile(ROWS);
    let job: ImportAnswer;
    await measure('a file of 20,000 customers, until it can be imported', [2, 's'], async () => {
      const taken = await timed(async () => {
        job = await check(await upload('customers', bytes));
      });
      return taken / 1000;
    });
    let longest = 0;
    await measure('their import', [30, 's'], async () => {
      let isOver = false;
      // `finally` ends the loop below when the import fails too. Awaiting `taken` after the loop
      // then passes the error on.
      const taken = timed(() => run(job)).finally(() => {
        isOver = true;
      });
      while (!isOver) {
        const answer = device.read(apiClientProvider).call({ path: '/api/v1/notifications' });
        longest = Math.max(longest, await timed(() => answer));
        // Pauses after each answer, so that there is one request at a time and the questions
        // themselves hardly burden the server.
        await wait(20);
      }
      return (await taken) / 1000;
    });
    await measure('the longest that anybody else waited meanwhile', [250, 'ms'], async () => longest);
  });
}
