/*
 * Checks a plain change of status from both sides: what the repair's row holds afterwards, and
 * what waits in the outbox for the server. Refused moves are tried for a wrong, an unknown and a
 * missing starting point.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { errorText } from '#core/l10n/error-text.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { moveCaseStatus } from './move-case-status.ts';

const repair = {
  reference: 'MNT-1',
  customerId: 'c',
  statusChangedAt: 1,
  receivedAt: 1,
  currency: 'DZD',
  trackingToken: 't',
};

it('moves a repair with its note, and tells the server where it came from', async () => {
  const { db, writer } = testWriter({ now: 5 });
  const caseId = await writer.create(cases, { ...repair, status: 'in_progress' });
  await writer.transaction(moveCaseStatus, { caseId, to: 'waiting_parts', note: ' écran ' });
  expect(await db.first(sql`SELECT * FROM ${cases}`, cases)).toMatchObject({
    status: 'waiting_parts',
    statusChangedAt: 5,
  });
  // The first operation comes from creating the repair, so the move is the second. Its note
  // arrives without the spaces around it.
  const [, move] = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  expect(JSON.parse(move?.meta ?? '')).toEqual({ from: 'in_progress', note: 'écran' });
});

it('refuses a move that the repair cannot make, and one of a repair that is gone', async () => {
  const { db, writer } = testWriter();
  const caseId = await writer.create(cases, repair);
  const move = { caseId, to: 'completed', now: 5 } as const;
  // The rejection is caught as a value, because the test is about the text that a member reads.
  const slower = await writer.transaction(moveCaseStatus, move).catch((error: unknown) => error);
  expect(errorText('en', slower)).toBe(
    'The status was changed on another device: Pending. Your change: Completed.',
  );
  await expect(writer.transaction(moveCaseStatus, { ...move, caseId: 'x' })).rejects.toThrow('cases x');

  // A status outside the known ones must give the same kind of error, with the unknown word in it.
  await db.run(sql`UPDATE ${cases} SET status = 'shipped'`);
  const fromUnknown = writer.transaction(moveCaseStatus, { ...move, to: 'inspected' });
  await expect(fromUnknown).rejects.toThrow('InvalidTransition(shipped -> inspected)');
  // From in_progress the move to completed is allowed, so only the deletion can stop it.
  await db.run(sql`UPDATE ${cases} SET status = 'in_progress', deleted_at = 1`);
  await expect(writer.transaction(moveCaseStatus, move)).rejects.toThrow(caseId);
});

it('changes a sample repair on this device only', async () => {
  const { db, writer } = testWriter();
  // Rows written as server data leave no operation behind. The outbox is therefore empty before
  // the move, and must still be empty after it.
  const caseId = await writer.transaction((tx) =>
    tx.asServerData().create(cases, { ...repair, status: 'completed', isDemo: true }),
  );
  await writer.transaction(moveCaseStatus, { caseId, to: 'ready_for_pickup' });
  expect(await db.first(sql`SELECT * FROM ${cases}`, cases)).toMatchObject({
    status: 'ready_for_pickup',
    localDirty: false,
  });
  expect(await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).toEqual([]);
});
