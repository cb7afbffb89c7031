/*
 * Checks how SyncClock finds the error of the device's clock and which waiting operations get a
 * new date from it. Each test has its own database from testWriter and decides what the clock
 * shows through the function it gives to SyncClock. `learn` takes the server's time first and then
 * what the device's clock showed, here the same reading twice. What counts in the end is
 * `clientTs` in the outbox, the stored row or the error itself.
 */
import { expect, it } from 'vitest';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { enqueue, latestOperation } from './outbox.ts';
import { SyncClock } from './sync-clock.ts';
import { writeState } from './sync-state.ts';
import { testWriter } from './test-writer.ts';
import { joinUnsent } from './unsent-changes.ts';

it('corrects what its own clock has dated, not what came with the backup of a device that knew the time', async () => {
  const { db } = testWriter();
  const [hourAgo, now] = [7_200_000, 10_800_000];
  const said = { entity: 'expenses', entityId: 'taxi', op: 'update', changes: {}, userId: 'amel' } as const;
  await enqueue(db, { ...said, serverTime: now, now });
  // Marks the operations so far as coming from the backup, so it has to be written between the
  // two. The device is an hour behind: the second operation moves from 7,200,000 to 10,800,000,
  // while the first must not move on to 14,400,000.
  await writeState(db, 'restored_seq', await latestOperation(db));
  await enqueue(db, { ...said, serverTime: hourAgo, now: hourAgo });
  await new SyncClock(() => hourAgo).learn(db, now, hourAgo, hourAgo);
  const dated = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, pick(outboxOps, 'clientTs'));
  expect(dated.map(({ clientTs }) => clientTs)).toEqual([now, now]);
});

it('leaves alone what was done before the clock was set, and still waits because the server refused something', async () => {
  const { db } = testWriter();
  const hour = 3_600_000;
  const [paid, heard, now] = [10 * hour, 10.5 * hour, 11 * hour];
  const said = {
    entity: 'payments',
    entityId: 'deposit',
    op: 'update',
    changes: {},
    userId: 'amel',
  } as const;
  await enqueue(db, { ...said, serverTime: paid, now: paid });
  let shown = heard;
  const clock = new SyncClock(() => shown);
  await clock.learn(db, heard, shown, shown);
  // The clock jumps to hour 13 while the server says 11, an error of minus two hours. Applied to
  // the payment it would give 8, but that was dated before the clock was found right at 10.5, so
  // 10 stays.
  shown = now + 2 * hour;
  await clock.learn(db, now, shown, shown);
  const dated = await db.first(sql`SELECT * FROM ${outboxOps}`, pick(outboxOps, 'clientTs'));
  expect(dated).toEqual({ clientTs: paid });
});

it('corrects no time that was taken back since', async () => {
  const { db, writer, time } = testWriter({ now: 7_200_000 });
  const id = await writer.create(customers, { name: 'Amel' });
  await db.run(sql`DELETE FROM ${outboxOps}`); // it has been sent
  await writer.transaction(async (tx) => {
    await tx.update(customers, id, { isBlacklisted: true, blacklistedAt: time.now });
    await tx.create(customers, { name: 'Nadia' });
  });
  await writer.update(customers, id, { isBlacklisted: false, blacklistedAt: null });
  // The clock turns out to be an hour behind. Moving the earlier `blacklistedAt` from 7,200,000 to
  // 10,800,000 in the row would bring back a date that has been withdrawn.
  await new SyncClock(() => time.now).learn(db, 10_800_000, time.now, time.now);
  expect(await readRow(db, customers, 'shop', id)).toMatchObject({ blacklistedAt: null });
});

it('dates what was changed again before it was sent by the last change, though the clock had lost the time', async () => {
  const { db } = testWriter();
  const hour = 3_600_000;
  let shown = 1000 * hour;
  const clock = new SyncClock(() => shown);
  await clock.learn(db, shown, shown, shown);
  // The clock falls from hour 1000 to hour 1, and the first edit is made while it is wrong.
  shown = hour;
  const edit = { id: 'karim', table: customers, userId: 'amel', meta: undefined, baseVersion: 1 } as const;
  const said = { entity: 'customers', entityId: edit.id, op: 'update', changes: { name: 'Karm' } } as const;
  await enqueue(db, { ...edit, ...said, serverTime: await clock.serverNow(db), now: shown });
  shown += 2 * hour;
  await db.transaction((tx) => joinUnsent(tx, clock, { ...edit, changes: { name: 'Karim' } }));
  // The clock shows hour 3 when the server says 1003, so it is 1000 hours behind. The one joined
  // operation has to carry the time of the second edit, 3 + 1000 = 1003, and not that of the
  // first, 1 + 1000 = 1001.
  await clock.learn(db, 1003 * hour, shown, shown);
  const dated = await db.all(sql`SELECT * FROM ${outboxOps}`, pick(outboxOps, 'clientTs'));
  expect(dated).toEqual([{ clientTs: 1003 * hour }]);
});

it('believes a clock that was set right, also hours later', async () => {
  const { db } = testWriter();
  const [hour, now] = [3_600_000, 100_000_000];
  let shown = now + hour;
  const clock = new SyncClock(() => shown);
  await clock.learn(db, now, shown, shown);
  // The error is what must be added to the device's clock to get the server's time: now - (now +
  // hour) = -hour.
  expect(await clock.error(db)).toBe(-hour);
  // The clock drops by an hour less one second, which must be taken as somebody setting it right.
  // Two hours of normal running afterwards must not bring the old error back.
  shown = now + 1000;
  await clock.noticeChange(db);
  shown += 2 * hour;
  expect(await clock.error(db)).toBe(0);
});

it('takes no time that passes for a clock that somebody has set', async () => {
  const { db } = testWriter();
  const [minute, heard] = [60_000, 100_000_000];
  const time = { passed: heard, late: 0 };
  // The first function is the clock as shown, which can be set; the second counts the time that
  // passes and does not depend on `late`.
  const clock = new SyncClock(
    () => time.passed - time.late,
    () => time.passed,
  );
  await clock.learn(db, heard, heard, heard);
  time.late = 60 * minute;
  await clock.noticeChange(db);
  const said = { entity: 'expenses', entityId: 'taxi', op: 'update', changes: {}, userId: 'amel' } as const;
  await enqueue(db, { ...said, serverTime: await clock.shopNow(db), now: clock.now() });
  // Nobody touches the clock until it shows a time that the device had not known before.
  time.passed += 90 * minute;
  // The clock has gone from `heard` - 60 minutes to `heard` + 30, exactly as far as the time that
  // passed, so nobody has set it. The operation was made while `passed` was still `heard`, and
  // that stays its date.
  await clock.noticeChange(db);
  const dated = await db.first(sql`SELECT * FROM ${outboxOps}`, pick(outboxOps, 'clientTs'));
  expect(dated).toEqual({ clientTs: heard });
});
