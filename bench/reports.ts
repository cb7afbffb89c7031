/*
 * Times each report over a year of data, then watches one report while thousands of rows change
 * under it. For the second part, a watcher starts in the page, the rows are changed in the
 * database and the sync runs; the watcher ends by itself once the report is quiet. Its single
 * result feeds both of the last two measurements, so their order matters.
 */
import type { Browser, Page } from 'playwright-core';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { touchRows } from './busy-shop.ts';
import { measure, medianOf } from './report.ts';
import { withPageOfBusyShop } from './run-busy-shop.ts';
import { timeSync } from './sync.ts';
import { timeShowing } from './time-showing.ts';

const REPAIRS = 10_000;
const TIMES = 5;
const CHANGED = 5000;

/** Measures the reports on a busy year. */
export async function measureReports(build: string, browser: Browser): Promise<void> {
  await withPageOfBusyShop(
    build,
    browser,
    { customers: REPAIRS, fill: addCycles },
    async (page, database) => {
      await page.getByText('Rapports').first().click();
      const cards = page.getByTestId(/^report-card-/);
      await cards.first().click();
      await chooseYear(page);
      await page.goBack();
      const ids = await cards.evaluateAll((all) => all.map((card) => card.getAttribute('data-testid')));
      for (const id of ids) {
        const report = id!.replace('report-card-', '');
        await measure(`the report "${report}" of a year among 100,000 rows`, [500, 'ms'], () =>
          medianOf(TIMES, async () => {
            // Pages keep their data for a moment after they are closed.
            await page.waitForTimeout(600);
            const time = await timeShowing(page, `[data-testid="${id}"]`, 'report-body');
            await page.goBack();
            await cards.first().waitFor();
            return time;
          }),
        );
      }
      await cards.and(page.getByTestId('report-card-top-problems')).click();
      // The old problem must be on the screen first, so that its replacement is the change that
      // gets watched.
      await page.getByText('Écran cassé').first().waitFor();
      // Not awaited yet: it resolves only after the change that the next measurement makes.
      const following = followChange(page);
      await measure('how often a report computes while 5,000 changed rows arrive', [5, 'times'], async () => {
        await touchRows(database, caseItems, sql`reported_problem = 'Batterie gonflée'`, CHANGED);
        await timeSync(page);
        return (await following).computations;
      });
      await measure('until it shows the last of them', [1000, 'ms'], async () => (await following).delay);
    },
  );
}

/** Watches a report until the sync is complete and the report no longer changes. */
function followChange(page: Page): Promise<{ computations: number; delay: number }> {
  return page.evaluate(async (quietFor) => {
    let computations = 0;
    const { send } = WebSocket.prototype;
    // Replaced on the prototype, so that sockets which are already open are counted too.
    WebSocket.prototype.send = function (data) {
      // The report reads the list of common problems once in each calculation.
      if (String(data).includes('common_problems')) computations++;
      send.call(this, data);
    };
    const now = () => performance.now();
    const report = document.querySelector('[data-testid="report-body"]')!;
    const isSynced = () =>
      document.querySelector('[role=dialog] [role=status]')?.textContent === 'Synchronisé';
    let [text, changed] = [report.textContent, 0];
    // Infinity stands for not synced. It makes the difference below minus infinity, so the loop
    // cannot end before the sync is complete.
    let arrived = Infinity;
    // With the sync complete at 3000 ms and the last change at 3400, the loop ends at about 5400
    // and the delay is 400. While `changed` is 0 it goes on, however long ago the sync ended.
    while (!changed || now() - Math.max(arrived, changed) < quietFor) {
      await new Promise(requestAnimationFrame);
      if (report.textContent !== text) [text, changed] = [report.textContent, now()];
      // The status is also "synced" before the sync begins.
      arrived = isSynced() ? Math.min(arrived, now()) : Infinity;
    }
    // A report that last changed before the sync was complete has a delay of 0, not a negative
    // one.
    return { computations, delay: Math.max(0, changed - arrived) };
  }, 2000);
}

async function chooseYear(page: Page): Promise<void> {
  // Taken once, so that both days are counted from the same moment, even around midnight.
  const now = Date.now();
  await page.getByTestId('tvx-period.custom').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: 'Année précédente' }).click();
  await dialog.getByTestId(`day-${dayOf(now - 365 * DAY)}`).click();
  await dialog.getByRole('button', { name: 'Année suivante' }).click();
  await dialog.getByTestId(`day-${dayOf(now)}`).click();
  await dialog.getByRole('button', { name: 'Appliquer' }).click();
}

/** Adds the cycles of the repairs, because reports are based on them. */
async function addCycles(database: Database): Promise<void> {
  // Each repair gets one cycle, numbered 1, which reuses the id of the repair as its own. The
  // status becomes the outcome, and a repair without `closed_at` gives a cycle without it.
  await database.run(sql`
    INSERT INTO ${caseCycles} (id, tenant_id, branch_id, created_at, updated_at, sync_version, case_id, number, opened_at,
      closed_at, outcome)
    SELECT id, tenant_id, branch_id, created_at, updated_at, sync_version, id, 1, received_at, closed_at, status
    FROM ${cases}`);
  await database.run(sql`UPDATE ${caseItems} SET decision = 'accepted', billable_amount = 450000`);
}
