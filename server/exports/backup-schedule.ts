/*
 * Reads and changes the weekly backup settings of the signed-in member's shop. Both calls answer
 * through wireSchedule, so the app gets the same shape after a change as after a read. A change
 * looks at the stored row first, because that decides whether the time up to which backups count
 * as done is kept or moved to now.
 */
import { Hono } from 'hono';
import { weekdays } from '#core/codes/weekdays.ts';
import { invalidEmail, isEmail } from '#core/data/is-email.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { upsert } from '#core/db/write.ts';
import { text } from '#core/l10n/text.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { invalid } from '../http/refusal.ts';
import { backupSchedules } from '../store/server-tables.ts';

type BackupSchedule = Row<typeof backupSchedules>;

const emailNeeded = text(
  'Indiquez une adresse e-mail pour recevoir les sauvegardes.',
  'Enter an email address to receive backups.',
  'أدخل بريدًا إلكترونيًا لاستلام النسخ الاحتياطية.',
);

/** Whether the shop is backed up each week, on which day, and who gets an e-mail about it. */
export function backupScheduleCalls({ database, now }: ServerContext): Hono<MemberCall> {
  const read = (tenantId: string) =>
    database.first(sql`SELECT * FROM ${backupSchedules} WHERE tenant_id = ${tenantId}`, backupSchedules);
  return new Hono<MemberCall>()
    .get('/settings/backup', async (c) => c.json(wireSchedule(await read(c.get('member').tenantId))))
    .patch('/settings/backup', async (c) => {
      const { tenantId } = c.get('member');
      const body = await jsonBody(c);
      // Any text other than 'weekly' turns the schedule off.
      const isWeekly = required(body, 'backup.schedule', 'text') === 'weekly';
      const weekday = weekdays.read(body['backup.weekday']) ?? 'fri';
      // An address of nothing but blanks is trimmed to an empty text, and || makes that null,
      // which ?? would not.
      const email = optional(body, 'backup.email', 'text')?.trim() || null;
      if (isWeekly && !email) throw invalid({ 'backup.email': emailNeeded });
      if (email && (email.length > textLimits.backup.email || !isEmail(email)))
        throw invalid({ 'backup.email': invalidEmail });

      const before = await read(tenantId);
      // Without a stored row this is false, so a first schedule starts from now. A change of the
      // address alone keeps doneUntil, and a backup that is due stays due.
      const isSameDay = before?.isWeekly === isWeekly && before.weekday === weekday;
      // Choosing today as the weekday must not make a backup at once for this morning.
      const doneUntil = isSameDay ? before.doneUntil : now();
      const schedule = { tenantId, isWeekly, weekday, email, doneUntil };
      await database.run(upsert(backupSchedules, schedule));
      return c.json(wireSchedule(schedule));
    });
}

/**
 * A shop that has never saved a schedule has no row, and is shown as off, on Friday, without an
 * address.
 */
function wireSchedule(schedule: BackupSchedule | undefined) {
  const backup = {
    'backup.schedule': schedule?.isWeekly ? 'weekly' : 'off',
    'backup.weekday': schedule?.weekday ?? 'fri',
    'backup.email': schedule?.email ?? null,
  };
  return { data: { backup } };
}
