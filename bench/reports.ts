import type { Browser, Page } from 'playwright-core';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { measure, medianOf } from './report.ts';
import { withPageOfBusyShop } from './run-busy-shop.ts';
import { timeShowing } from './time-showing.ts';

const REPAIRS = 10_000;
const TIMES = 5;

/** The owner of a busy shop looks back over a year. */
export async function measureReports(build: string, browser: Browser): Promise<void> {
  await withPageOfBusyShop(build, browser, { customers: REPAIRS, fill: addCycles }, async (page) => {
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
          // What a page has just shown is kept for a moment.
          await page.waitForTimeout(600);
          const time = await timeShowing(page, `[data-testid="${id}"]`, 'report-body');
          await page.goBack();
          await cards.first().waitFor();
          return time;
        }),
      );
    }
  });
}

async function chooseYear(page: Page): Promise<void> {
  const now = Date.now();
  await page.getByTestId('tvx-period.custom').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: 'Année précédente' }).click();
  await dialog.getByTestId(`day-${dayOf(now - 365 * DAY)}`).click();
  await dialog.getByRole('button', { name: 'Année suivante' }).click();
  await dialog.getByTestId(`day-${dayOf(now)}`).click();
  await dialog.getByRole('button', { name: 'Appliquer' }).click();
}

/** Without its visits to the shop a repair is in no report. */
async function addCycles(database: Database): Promise<void> {
  await database.run(sql`
    INSERT INTO ${caseCycles} (id, tenant_id, branch_id, created_at, updated_at, sync_version, case_id, number, opened_at,
      closed_at, outcome)
    SELECT id, tenant_id, branch_id, created_at, updated_at, sync_version, id, 1, received_at, closed_at, status
    FROM ${cases}`);
  await database.run(sql`UPDATE ${caseItems} SET decision = 'accepted', billable_amount = 450000`);
}
