import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { enqueue, latestOperation } from './outbox.ts';
import { SyncClock } from './sync-clock.ts';
import { writeState } from './sync-state.ts';
import { testWriter } from './test-writer.ts';

it('corrects what its own clock has dated, not what came with the backup of a device that knew the time', async () => {
  const { db } = testWriter();
  const [hourAgo, now] = [7_200_000, 10_800_000];
  const said = { entity: 'expenses', entityId: 'taxi', op: 'update', changes: {}, userId: 'amel' } as const;
  await enqueue(db, { ...said, serverTime: now, now });
  await writeState(db, 'restored_seq', await latestOperation(db));
  await enqueue(db, { ...said, serverTime: hourAgo, now: hourAgo });
  await new SyncClock(() => hourAgo).learn(db, now, hourAgo, hourAgo);
  const dated = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, pick(outboxOps, 'clientTs'));
  expect(dated.map(({ clientTs }) => clientTs)).toEqual([now, now]);
});
