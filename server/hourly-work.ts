import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { HOUR } from '#core/time/durations.ts';
import { forgetClosedShops } from './accounts/own-account/forget-closed-shops.ts';
import type { ServerContext } from './context.ts';
import { forgetOldExports } from './exports/kept-exports.ts';
import { makeWeeklyBackup } from './exports/weekly-backup.ts';
import { forgetUnlockCodes } from './files/forget-unlock-codes.ts';
import { forgetOldAnswers } from './http/answer-once.ts';
import { forgetOldImports } from './imports/import-jobs.ts';
import { writeReminders } from './messages/reminders.ts';
import { sumUpLowStock } from './notifications/sum-up-low-stock.ts';
import { tellOfOverdue } from './notifications/tell-of-overdue.ts';
import { expireQuotes } from './rules/quotes/expire-quotes.ts';
import { shops } from './store/server-tables.ts';
import { forgetFormerPrices } from './sync/rights/list-prices.ts';
import { forgetSellers } from './used-devices/forget-sellers.ts';

/**
 * Does what only the passing of time calls for: reminders to customers, late repairs, parts that run low, expired
 * quotes, personal data that must be forgotten, and the weekly backup. An error in one shop does not stop the others.
 */
export async function doHourlyWork(context: ServerContext, origin: string): Promise<void> {
  const open = sql`SELECT id FROM ${shops} WHERE closed_at IS NULL`;
  const failures: unknown[] = [];
  for (const { id } of await context.database.all(open, pick(shops, 'id'))) {
    try {
      await expireQuotes(context, id);
      await tellOfOverdue(context, id);
      await sumUpLowStock(context, id);
      await writeReminders(context, id, origin);
      await forgetSellers(context, id);
      await forgetUnlockCodes(context, id);
      await makeWeeklyBackup(context, id);
    } catch (error) {
      failures.push(error);
    }
  }
  const forgets = [
    forgetOldAnswers,
    forgetOldExports,
    forgetOldImports,
    forgetFormerPrices,
    forgetClosedShops,
  ];
  for (const forget of forgets) {
    await forget(context).catch((error) => failures.push(error));
  }
  if (failures.length > 0) throw new AggregateError(failures, 'Hourly work failed');
}

/** Does the hourly work now and then each hour. Call the returned function to end it: it waits for work under way. */
export function startHourlyWork(context: ServerContext, origin: string): () => Promise<void> {
  const work = () => doHourlyWork(context, origin).catch(console.error);
  let running = work();
  const timer = setInterval(() => {
    running = work();
  }, HOUR);
  return () => {
    clearInterval(timer);
    return running;
  };
}
