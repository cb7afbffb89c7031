/*
 * Picks the next batch from the stored queue and marks it as in flight, within the transaction of
 * the caller. Operations that build on refused ones are blocked first, then a growing portion of
 * the pending ones is read and handed to chooseBatch together with their parents and the groups
 * already begun. The choice itself is made there; this code supplies the rows and reads on when
 * they were too few.
 */
import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { OutboxOperation } from '../outbox.ts';
import { blockDependants } from './block-dependants.ts';
import { chooseBatch, MOST_OPERATIONS, type Situation } from './choose-batch.ts';

type Bounds = Pick<Situation, 'most' | 'inParts'>;

/** Takes the next operations to send and marks them as on their way. Empty when none can be sent now. */
export async function selectBatch(
  tx: Transaction,
  now: number,
  bounds: Bounds = {},
): Promise<OutboxOperation[]> {
  // Has to come first: chooseBatch holds back only what builds on operations it has itself held
  // back, and a refused parent is no longer pending, so it would go unnoticed.
  await blockDependants(tx, now);
  const batch = await readBatch(tx, bounds);
  if (batch.length === 0) return batch;
  const ids = batch.map(({ opId }) => opId);
  await tx.run(sql`UPDATE ${outboxOps} SET state = 'in_flight', updated_at = ${now} WHERE op_id IN ${ids}`);
  return batch;
}

/** Reads only the start of the queue, which can hold thousands after weeks offline, and more only if that yields no batch. */
async function readBatch(
  tx: Transaction,
  bounds: Bounds,
  limit = 2 * MOST_OPERATIONS,
): Promise<OutboxOperation[]> {
  const pending = await tx.all(
    sql`SELECT * FROM ${outboxOps} WHERE state = 'pending' ORDER BY seq LIMIT ${limit}`,
    outboxOps,
  );
  const last = pending.at(-1);
  if (!last) return [];
  const batch = chooseBatch(pending, {
    parents: await parentsOfPending(tx, last.seq),
    begunGroups: await begunGroups(tx),
    moreWait: pending.length === limit,
    ...bounds,
  });
  // An empty batch is a final answer, and only `undefined` asks for more. That comes only from a
  // full portion, so doubling from 400 to 800 and on ends once the queue is shorter than the
  // limit.
  return batch ?? readBatch(tx, bounds, 2 * limit);
}

async function parentsOfPending(
  tx: Transaction,
  upTo: number,
): Promise<ReadonlyMap<string, ReadonlySet<string>>> {
  // Bounded by the last operation read, so that the pairs match the portion at hand. The state of
  // the parents themselves is not looked at.
  const pairs = await tx.all(
    sql`SELECT parent.* FROM ${outboxOpParents} parent JOIN ${outboxOps} op ON op.op_id = parent.op_id
        WHERE op.state = 'pending' AND op.seq <= ${upTo}`,
    outboxOpParents,
  );
  const parents = new Map<string, Set<string>>();
  for (const { opId, parentOpId } of pairs) {
    parents.set(opId, (parents.get(opId) ?? new Set()).add(parentOpId));
  }
  return parents;
}

/**
 * Finds groups with some operations applied and others still pending, as when 200 of an action of
 * 250 were sent in parts. Operations without a group do not match, since NULL is never IN a list.
 */
async function begunGroups(tx: Transaction): Promise<ReadonlySet<string>> {
  const groups = await tx.all(
    sql`SELECT DISTINCT group_id FROM ${outboxOps} WHERE state = 'pending' AND group_id IN
          (SELECT group_id FROM ${outboxOps} WHERE state = 'applied')`,
    { groupId: uuid() },
  );
  return new Set(groups.map(({ groupId }) => groupId));
}
