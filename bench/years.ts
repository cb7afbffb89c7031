/*
 * Lives through the same day in two shops, a small and a large one, and compares how long a print
 * and a reload take in each. For each shop, the server is filled first, then a device gets its
 * first copy and its print records, and only then is a page timed on it. The large shop also has
 * the server's backup made and fetched, with the memory and the time that this takes.
 */
import { randomBytes } from 'node:crypto';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { newId } from '#core/data/new-id.ts';
import { openDatabase } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paperPrints } from '#core/db/tables/paper-prints.ts';
import { upsertAll } from '#core/db/write.ts';
import { importExportPath } from '#features/settings/index.ts';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { addPrinter } from '../e2e/add-printer.ts';
import { signIn } from '../e2e/sign-in.ts';
import { open } from '../e2e/steps.ts';
import { pageWithoutBrowser } from '../host/page-without-browser.ts';
import { startPrinter } from '../printer/start-printer.ts';
import { asMember, staffWhere } from '../server/accounts/staff.ts';
import type { ServerContext } from '../server/context.ts';
import { makeBackup } from '../server/exports/make-backup.ts';
import { nameOf } from '../server/files/file-addresses.ts';
import { inShop } from '../server/in-shop.ts';
import { openSampleShop, sampleShop, sampleStaff } from '../server/sample/sample-shops.ts';
import { fillShop } from './busy-shop.ts';
import { withHostProcess } from './host-process.ts';
import { measure, medianOf, timed } from './report.ts';
import { withFilledShop } from './run-busy-shop.ts';

/**
 * An odd number of rounds has one in the middle, so a single slow round hardly moves the median.
 */
const TIMES = 9;
const MEGABYTE = 2 ** 20;

const firstDay = { repairs: 50, photos: 5 };
/** The photos do not fit into one piece of memory. */
const fiveYears = { repairs: 50_000, photos: 2200 };

/** What people do each day, in ms. */
interface Day {
  readonly print: number;
  readonly reload: number;
}

/** Measures what could slow down with the years: five years later, all of it must be as fast as on the first day. */
export async function measureYears(build: string, browser: Browser): Promise<void> {
  const first = await liveOn(build, browser, firstDay);
  // Only the large shop gets the additional work, and `liveOn` starts it after both timings, so
  // the backup cannot slow them down.
  const last = await liveOn(build, browser, fiveYears, measureServerBackup);
  // A ratio leaves out how fast the machine is: 200 ms on the first day and 260 ms later give 1.3.
  await measure('printing a receipt after five years, against the first day', [1.5, 'times'], async () => {
    return last.print / first.print;
  });
  await measure('reloading the page after five years, against the first day', [1.5, 'times'], async () => {
    return last.reload / first.reload;
  });
}

async function liveOn(
  build: string,
  browser: Browser,
  { repairs, photos }: typeof firstDay,
  more?: (page: Page, context: ServerContext, photos: number) => Promise<void>,
): Promise<Day> {
  // Both variables are set inside callbacks: `context` while the shop is filled, `day` by the last
  // page. The pages read `context`, so the filling has to come first.
  let context: ServerContext;
  let day: Day | undefined;
  const onPage = (work: (page: Page) => Promise<void>) => async (address: string) => {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    // The first copy of 50,000 repairs can take longer than the 30 seconds that Playwright waits
    // by default.
    page.setDefaultTimeout(300_000);
    await page.goto(address);
    await work(page);
    await page.close();
  };
  const onServer = async (shopServer: string) => {
    process.env.TOLVANIX_SERVER = shopServer;
    const device = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
    const firstCopy = onPage(async (page) => {
      // Only this page signs in. The one that is timed later opens on the same device folder and
      // goes straight to work.
      await signIn(page);
      await page.getByTestId('dashboard-counters').waitFor();
    });
    const work = onPage(async (page) => {
      day = { print: await timePrint(page, context), reload: await timeReload(page) };
      await more?.(page, context, photos);
    });
    // Three hosts use the folder one after the other: the first brings the copy of the shop, the
    // second takes the print records, and the third serves the page that is timed.
    await withHostProcess(build, firstCopy, device);
    // One page at a time has the device, and this one stays until the host ends.
    await withHostProcess(build, (address) => addPrints(address, repairs), device);
    await withHostProcess(build, work, device);
    // The last host has ended by now, so nothing holds the folder open.
    await rm(device, { recursive: true, force: true });
  };
  await withFilledShop(build, onServer, async (filled) => {
    context = filled;
    await openSampleShop(context);
    await fillShop(context.database, repairs);
    // The dashboard counts what is open.
    await context.database.run(
      sql`UPDATE ${cases} SET status = 'in_progress', closed_at = NULL WHERE reference < 'MNT-000030'`,
    );
    await addPhotos(context, photos);
  });
  return day!;
}

/** A document was printed for each repair on this device. */
async function addPrints(address: string, count: number): Promise<void> {
  const device = await connectToHost({ reach: await pageWithoutBrowser(address) });
  const database = openDatabase(device.sql);
  // The ids are new and belong to no repair of the shop. What grows is the number of rows, one for
  // each repair.
  const prints = Array.from({ length: count }, () => ({ subjectId: newId(), prints: 1 }));
  await database.batch(upsertAll(paperPrints, prints));
  await database.close();
}

async function addPhotos(context: ServerContext, count: number): Promise<void> {
  const { id: tenantId } = sampleShop;
  // Random bytes hardly compress, so 2,200 photos remain about 2,200 MB in a backup. One buffer
  // serves for all of them, which keeps this process small before its memory is measured.
  const bytes = randomBytes(MEGABYTE);
  const photos = Array.from({ length: count }, () => {
    const facts = { kind: 'photo_intake', mime: 'image/jpeg', uploadStatus: 'uploaded' } as const;
    return { id: newId(), createdAt: context.now(), ...facts };
  });
  // One after the other, and before the rows: once a row says `uploaded`, its file is there.
  for (const { id } of photos) await context.files.write(nameOf({ tenantId, id }), bytes);
  await inShop(context, tenantId, (shop) => shop.createAll(attachments, photos));
}

/** From the last press until the printer has the receipt. */
async function timePrint(page: Page, { database }: ServerContext): Promise<number> {
  const printer = await startPrinter(0);
  await addPrinter(page, { name: 'Comptoir', role: 'receipt', language: 'escpos' }, printer.address);
  // This repair is one of those set to `in_progress` while the shop was filled, because
  // 'MNT-000007' sorts before 'MNT-000030'.
  const repair = await database.first(sql`SELECT * FROM ${cases} WHERE reference = 'MNT-000007'`, cases);
  await open(page, `/cases/${repair!.id}`);
  const time = await medianOf(TIMES, async () => {
    await page.getByTestId('case-print').click();
    const go = page.getByTestId('print-go');
    await go.waitFor();
    // Counted before the press, so that only a print which arrives afterwards ends the wait.
    // Opening the print dialog is over by then and stays out of the time.
    const before = printer.prints.length;
    return timed(async () => {
      await go.click();
      while (printer.prints.length === before) await new Promise((resolve) => setTimeout(resolve, 2));
    });
  });
  await printer.close();
  return time;
}

function timeReload(page: Page): Promise<number> {
  return medianOf(TIMES, async () => {
    // Going to the dashboard is not timed. `reload` resolves after the new page has loaded, so the
    // counters that are found next cannot be those of the old one.
    await open(page, '/');
    return timed(async () => {
      await page.reload();
      await page.getByTestId('dashboard-counters').waitFor();
    });
  });
}

/** Makes the server's backup with all photos, and fetches it as the owner does. */
async function measureServerBackup(page: Page, context: ServerContext, photos: number): Promise<void> {
  const [owner] = await staffWhere(context.database, sql`user.id = ${sampleStaff.owner.id}`);
  const options = { includePhotos: true, password: undefined };
  // The backup is made by a direct call and not through the page, because `memoryFor` can only see
  // the memory of its own process.
  await measure(`memory for the server's backup with ${photos} MB of photos`, [300, 'MB'], () =>
    memoryFor(async () => {
      // The call returns before the backup is complete, and `made` stands for the rest. Without
      // waiting for it here, the memory would be read too early, and the page below could look for
      // a file that is not there yet.
      const { made } = await makeBackup(context, asMember(owner!, ''), options);
      if (!(await made)) throw new Error('There is no backup');
    }),
  );
  await measure('fetching it, until the file is on the disk', [60, 's'], async () => {
    await open(page, importExportPath);
    // Waits from before the click, as a download that begins at once would otherwise be missed.
    const fetched = page.waitForEvent('download');
    const time = await timed(async () => {
      await page
        .getByTestId(/^export-job-.*-download$/)
        .first()
        .click();
      // `path` resolves when the download is complete. The file is as large as all photos
      // together, so it is removed at once.
      await rm(await (await fetched).path());
    });
    return time / 1000;
  });
}

/** By how many megabytes this process grows meanwhile. */
async function memoryFor(work: () => Promise<void>): Promise<number> {
  const before = process.memoryUsage.rss();
  // Starts at the first reading, so the growth is never negative: 200 MB before and 450 MB at the
  // peak give 250. A peak that is over within 20 ms can slip through between two readings.
  let most = before;
  const watching = setInterval(() => {
    most = Math.max(most, process.memoryUsage.rss());
  }, 20);
  // The timer also stops when the work fails, or it would keep the process alive.
  await work().finally(() => clearInterval(watching));
  return (most - before) / MEGABYTE;
}
