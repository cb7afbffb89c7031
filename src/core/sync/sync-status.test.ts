/*
 * Checks how the sync status is worked out, in two steps. `summarize` is tested alone with given
 * figures, to fix which state wins over which. Then a real test database is filled with
 * operations, photos and a pull issue in various states, and the providers must count them
 * correctly and add them up.
 */
import { expect, it } from 'vitest';
import { currentSessionProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { pullIssues } from '#core/db/tables/pull-issues.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { enqueue } from './outbox.ts';
import type { SyncPhase } from './sync-engine.ts';
import {
  filesPendingCountProvider,
  outboxIssueCountProvider,
  outboxPendingCountProvider,
  summarize,
  syncStatusProvider,
} from './sync-status.ts';

// The rows fix the order of precedence: offline hides an issue, a blocked engine is an error even
// without issues, and one issue outweighs two waiting changes.
it.each<[SyncPhase, pending: number, issues: number, state: string]>([
  ['offline', 3, 1, 'offline'],
  ['blocked', 0, 0, 'error'],
  ['running', 2, 1, 'error'],
  ['running', 2, 0, 'pending'],
  ['idle', 0, 0, 'synced'],
])('while %s with %i changes waiting and %i issues it is %s', (phase, pending, issues, state) => {
  expect(summarize({ phase }, pending, issues)).toMatchObject({ state, pendingCount: pending });
});

it('counts what waits and what has failed', async () => {
  const db = testDatabase();
  for (const state of ['pending', 'in_flight', 'rejected', 'applied']) {
    const change = { entity: 'customers', entityId: state, op: 'update', changes: {}, userId: 'U1' } as const;
    await enqueue(db, { ...change, serverTime: 0, now: 0 });
    // The entity id is the state's own name, so each update hits just the operation queued in this
    // round. Of the four, `pending` and `in_flight` count as waiting.
    await db.run(sql`UPDATE ${outboxOps} SET state = ${state} WHERE entity_id = ${state}`);
  }
  await db.run(someRow(attachments, { id: 'photo', kind: 'photo_intake' }));
  // The same failed photo for two members. Neither counts as waiting, and the issue count depends
  // on who is signed in.
  for (const createdBy of ['U1', 'U2']) {
    const photo = { id: createdBy, kind: 'photo_intake', uploadStatus: 'failed' } as const;
    await db.run(someRow(attachments, { ...photo, createdBy }));
  }
  await db.run(sql`INSERT INTO ${pullIssues} VALUES ('cases', 'C1', 'row', 'unreadable', NULL, 0, 0, 1)`);
  const container = new Container([
    override(appDatabaseProvider, () => db),
    override(currentSessionProvider, () => someSession({ id: 'U1' })),
  ]);
  expect(await container.load(outboxPendingCountProvider)).toBe(2);
  expect(await container.load(filesPendingCountProvider)).toBe(1);
  // The status is worked out only while watched, so something has to listen before it is read.
  container.listen(syncStatusProvider, () => {});
  // The counts arrive later and read as 0 until then, hence the poll. It settles at two changes
  // and one file.
  await expect.poll(() => container.read(syncStatusProvider).pendingCount).toBe(3);
  // The unreadable row, the rejected change and two failed photos would make four. Files are
  // filtered by the viewer, which leaves three.
  expect(await container.load(outboxIssueCountProvider)).toBe(3);
  await db.close();
});
