import { type Weekday, weekdays } from '#core/codes/weekdays.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { update } from '#core/db/write.ts';
import { addDays, dayOf, instantAt } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import type { Zone } from '#core/time/zone.ts';
import { asMember, mayWork, staffWhere } from '../accounts/staff.ts';
import type { ServerContext } from '../context.ts';
import { readZone } from '../rules/shop-zone.ts';
import { backupSchedules, keptExports } from '../store/server-tables.ts';
import { makeBackup } from './make-backup.ts';

/** At night, when few people work. */
const TIME = '02:00';

/** Makes this week's backup if the shop wants one and it is due, and e-mails its link. */
export async function makeWeeklyBackup(context: ServerContext, tenantId: string): Promise<void> {
  const { database, now, log } = context;
  const ofShop = sql`tenant_id = ${tenantId}`;
  const schedule = await database.first(
    sql`SELECT * FROM ${backupSchedules} WHERE ${ofShop} AND is_weekly`,
    backupSchedules,
  );
  if (!schedule?.weekday) return;
  const due = lastTime(schedule.weekday, now(), await readZone({ tx: database, tenantId }));
  // A clock that was ahead must not delay the backups until it is there again.
  if (due <= schedule.doneUntil && schedule.doneUntil <= now()) return;
  const owners = await staffWhere(database, sql`user.tenant_id = ${tenantId} AND user.is_owner`);
  const owner = owners.find((one) => mayWork(one, now()));
  if (!owner) return;

  // A failed backup is tried again the next day: it costs much, and a disk stays full for a while. The last failure is listed.
  const failed = sql`${ofShop} AND type = 'backup' AND status = 'failed' AND created_at >= ${due}`;
  if ((await countRows(database, sql`${keptExports} WHERE ${failed} AND created_at > ${now() - DAY}`)) > 0)
    return;
  await database.run(sql`DELETE FROM ${keptExports} WHERE ${failed}`);
  const options = { includePhotos: true, password: undefined };
  const { made } = await makeBackup(context, asMember(owner, ''), options);
  if (!(await made)) return;
  await database.run(update(backupSchedules, { doneUntil: due }, ofShop));
  log(
    `Mail to ${schedule.email}: the backup of ${owner.shop.name} is ready. ` +
      'Download it in Tolvanix until the next one is there: /settings/import-export',
  );
}

/** The last time that it was this hour on this weekday. */
function lastTime(weekday: Weekday, now: number, zone: Zone): number {
  const today = dayOf(now, zone);
  // Our weeks begin on Saturday, those of JavaScript on Sunday.
  const isThatDay = (day: string) => weekdays.all[(new Date(day).getUTCDay() + 1) % 7] === weekday;
  const times = Array.from({ length: 8 }, (_, ago) => addDays(today, -ago))
    .filter(isThatDay)
    .map((day) => instantAt(day, TIME, zone));
  return times.find((time) => time <= now)!;
}
