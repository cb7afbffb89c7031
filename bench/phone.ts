import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { addSampleYear } from '../server/sample/year/fill-year.ts';
import { withHostProcess } from './host-process.ts';
import { changeStatus, readReports, sell, takeIn, takePayment } from './phone/daily-work.ts';
import { type Phone, withPhone } from './phone/phone.ts';
import { measure, median } from './report.ts';
import { withFilledShop } from './run-busy-shop.ts';

const YEARS = 5;
const TIMES = 5;

/** From a touch to the picture that shows what came of it, in ms. Whoever waits longer notices it. */
const aims: Readonly<Record<string, number>> = {
  'opens the app': 500,
  'opens a repair': 200,
  'opens a payment': 200,
  'takes a payment': 200,
  'changes a status': 200,
  'opens the intake': 200,
  'goes on to its next step': 200,
  'shows its photo': 200,
  'saves an intake with a photo': 200,
  'puts an article into the cart': 200,
  'records a sale': 200,
  'opens the stock report': 400,
  'opens the revenue report': 400,
};

/** Measures what staff do all day on a cheap phone, in a shop with five years of data. */
export function measurePhone(build: string): Promise<void> {
  const onDevice = (shopServer: string) => {
    process.env.TOLVANIX_SERVER = shopServer;
    return withHostProcess(build, (address) => withPhone((phone) => measureDays(phone, address)));
  };
  return withFilledShop(build, onDevice, async (context) => {
    await addSampleYear(context, YEARS * 364);
    // Enough that are not paid and wait for the technician.
    await context.database.run(
      sql`UPDATE ${cases} SET status = 'quote_accepted' WHERE status = 'ready_for_pickup' AND balance > 100000`,
    );
  });
}

async function measureDays(phone: Phone, address: string): Promise<void> {
  const times = new Map(Object.keys(aims).map((step) => [step, [] as number[]]));
  const note = (step: string, ms: number) => times.get(step)!.push(ms);
  await phone.signIn(address);
  for (let turn = 0; turn < TIMES; turn++)
    note('opens the app', await phone.open(address, 'dashboard-counter-quote_accepted'));
  // Starting the app is one long task.
  await phone.longestTask();
  const longest: number[] = [];
  for (let turn = 0; turn < TIMES; turn++) {
    for (const work of [takePayment, changeStatus, takeIn, sell, readReports]) await work(phone, note);
    longest.push(await phone.longestTask());
  }
  for (const [step, most] of Object.entries(aims))
    await measure(`a cheap phone ${step}`, [most, 'ms'], async () => median(times.get(step)!));
  await measure('the longest that it did not answer meanwhile', [100, 'ms'], async () => median(longest));
}
