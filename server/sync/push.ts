import type { Reader } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { InvalidDataError, update, upsert } from '#core/db/write.ts';
import { foundationsIn, WireFormatError } from '#core/sync/wire.ts';
import { SqlError } from '#platform/sql-engine.ts';
import type { Member } from '../accounts/member.ts';
import { adaptLateChange } from '../customers/late-changes.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop, type ShopAccess } from '../in-shop.ts';
import { tellOfChanges } from '../notifications/tell-of-changes.ts';
import { tellOfConflict } from '../notifications/tell-of-conflicts.ts';
import { withForgottenAnswer } from '../rules/quotes/forgotten-answer.ts';
import type { Rule } from '../rules/settle.ts';
import { operations } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { applyOperation, type Step, valuesOf } from './apply-operation.ts';
import { Conflict } from './conflict.ts';
import type { OperationResult, PushOperation } from './operation.ts';
import { currentVersion } from './pull.ts';
import { refuseOrphan } from './refuse-orphan.ts';
import { resendGuesses } from './resend-guesses.ts';
import { watchReductions } from './rights/watch-reductions.ts';
import { visibleRow } from './visible-rows.ts';

export interface ShopRules {
  /** In an order in which each rule comes after the ones it depends on. */
  readonly rules: readonly Rule[];
  /** What operations do besides writing their values, by table. */
  readonly steps: Readonly<Record<string, Step>>;
}

interface Applied {
  readonly results: OperationResult[];
  readonly carriedOut: readonly PushOperation[];
  readonly versionBefore: number;
}

/**
 * Carries out what a device sends, in order. Each action is accepted as a whole or not at all. An operation that was
 * sent before is not carried out again, but gets the same answer.
 */
export async function pushOperations(
  context: ShopAccess,
  member: Member,
  batch: readonly PushOperation[],
): Promise<OperationResult[]> {
  const { steps } = context.shopRules;
  const results: OperationResult[] = [];
  const neverMade = new Set<string>();
  for (const group of groupsOf(batch)) {
    try {
      const apply = (shop: ShopWriter) => applyGroup(shop, member, group, { steps, neverMade });
      results.push(...(await inShop(context, member.tenantId, apply, tellWhatBecameOfIt)));
    } catch (error) {
      if (!(error instanceof GroupRefused)) throw error;
      const refuse = (shop: ShopWriter) => refuseGroup(shop, member, group, error);
      const refused = await inShop(context, member.tenantId, refuse);
      results.push(...refused);
      for (const [index, { op, entity_id: id }] of group.entries()) {
        if (op === 'create' && refused[index]?.status === 'rejected') neverMade.add(id);
      }
    }
  }
  return results;
}

class GroupRefused extends Error {
  readonly operation: PushOperation;
  readonly refusal: Refusal;

  constructor(operation: PushOperation, refusal: Refusal) {
    super(refusal.code);
    this.operation = operation;
    this.refusal = refusal;
  }
}

async function applyGroup(
  shop: ShopWriter,
  member: Member,
  group: readonly PushOperation[],
  { steps, neverMade }: Pick<ShopRules, 'steps'> & { readonly neverMade: ReadonlySet<string> },
): Promise<Applied> {
  const versionBefore = await currentVersion(shop.tx, shop.tenantId);
  const results: OperationResult[] = [];
  const carriedOut: PushOperation[] = [];
  const findReduction = await watchReductions(shop, member, group);
  for (const operation of group) {
    const known = await knownResult(shop, member, operation);
    if (known) {
      results.push(known);
      continue;
    }
    try {
      refuseUnfounded(operation, neverMade);
      await refuseOrphan(shop, operation, group);
      const current = await adaptLateChange(shop, withForgottenAnswer(operation));
      const result = await applyOperation(shop, member, current, {
        step: steps[operation.entity],
        action: group,
      });
      await remember(shop, member, current, result);
      results.push(result);
      carriedOut.push(current);
    } catch (error) {
      throw new GroupRefused(operation, asRefusal(error));
    }
  }
  const tooCheap = carriedOut.length > 0 ? await findReduction() : undefined;
  if (tooCheap) throw new GroupRefused(tooCheap, new Refusal(403, 'discount_limit_exceeded'));
  return { results, carriedOut, versionBefore };
}

/**
 * Refuses changes that refer to a new row which was refused. Otherwise, for example, parts would stay reserved for a
 * device that does not exist.
 */
function refuseUnfounded(
  { entity, entity_id: id, changes }: PushOperation,
  neverMade: ReadonlySet<string>,
): void {
  const table = syncedTableNamed(entity);
  const named = table ? [id, ...foundationsIn(table, changes)] : [];
  if (named.some((other) => neverMade.has(other))) throw new Refusal(422, 'sync_dependency_rejected');
}

async function tellWhatBecameOfIt(shop: ShopWriter, { results, carriedOut, versionBefore }: Applied) {
  await resendGuesses(shop, carriedOut, versionBefore);
  await tellOfChanges(shop, carriedOut);
  return results;
}

/** Refuses an action, and tells the device which of its operations were refused, with the rows as they are. */
async function refuseGroup(
  shop: ShopWriter,
  member: Member,
  group: readonly PushOperation[],
  { operation: culprit, refusal }: GroupRefused,
): Promise<OperationResult[]> {
  const results: OperationResult[] = [];
  for (const operation of group) {
    // Large actions are sent in parts, and an earlier part may have been accepted.
    const known = await knownResult(shop, member, operation);
    if (known) {
      results.push(known);
      continue;
    }
    const guilty = operation === culprit;
    const row = await visibleRow(shop.tx, member, operation.entity, operation.entity_id);
    const result: OperationResult = {
      op_id: operation.op_id,
      // A refused new row has nothing to compare with, so it is no conflict: the device removes it.
      status: guilty && refusal instanceof Conflict && row ? 'conflict' : 'rejected',
      code: guilty ? refusal.code : 'sync_group_failed',
      ...(row && { server_row: row }),
    };
    await remember(shop, member, operation, result);
    results.push(result);
  }
  await resendGuesses(shop, group, await currentVersion(shop.tx, shop.tenantId), { isRefused: true });
  if (refusal instanceof Conflict) await tellOfConflict(shop, culprit);
  return results;
}

/**
 * The earlier answer to an operation. Its row is read again, because another member with other rights may be asking
 * now.
 */
async function knownResult(
  { tx, tenantId }: ShopWriter,
  member: Member,
  { op_id: opId }: PushOperation,
): Promise<OperationResult | undefined> {
  const noted = await tx.first(
    sql`SELECT * FROM ${operations} WHERE op_id = ${opId} AND tenant_id = ${tenantId}`,
    operations,
  );
  const known = (noted?.status === 'resolved' && (await refusedAgain(tx, noted))) || noted;
  if (!known) return undefined;
  if (known.deviceId !== member.deviceId)
    await tx.run(update(operations, { resentBy: member.deviceId }, sql`op_id = ${opId}`));
  const { server_row, server_values, ...result } = JSON.parse(known.result) as OperationResult;
  const { entity, entity_id: id } = JSON.parse(known.operation) as PushOperation;
  const row = (server_row || server_values) && (await visibleRow(tx, member, entity, id));
  return {
    ...result,
    op_id: opId,
    ...(result.status === 'applied' && { status: 'duplicate' }),
    ...(row && server_row && { server_row: row }),
    ...(row && server_values && { server_values: valuesOf(row, Object.keys(server_values)) }),
  };
}

/**
 * The last try of an operation that its member settled by trying it again, which gave it a new id, if that was refused, too. A
 * backup brings back the old id alone: taken for settled, the work would be gone.
 */
async function refusedAgain(
  read: Reader,
  { tenantId, operation }: Row<typeof operations>,
): Promise<Row<typeof operations> | undefined> {
  const last = await read.first(
    sql`SELECT * FROM ${operations} WHERE tenant_id = ${tenantId}
          AND operation ->> 'entity_id' = ${operation} ->> 'entity_id' AND operation ->> 'op' = ${operation} ->> 'op'
          AND operation -> 'changes' = ${operation} -> 'changes'
        ORDER BY received_at DESC, op_id DESC LIMIT 1`,
    operations,
  );
  return last && ['rejected', 'conflict'].includes(last.status) ? last : undefined;
}

async function remember(
  { tx, tenantId, now }: ShopWriter,
  { deviceId }: Member,
  operation: PushOperation,
  result: OperationResult,
): Promise<void> {
  const noted = upsert(operations, {
    opId: operation.op_id,
    tenantId,
    deviceId,
    status: result.status,
    operation: JSON.stringify(operation),
    result: JSON.stringify(result),
    receivedAt: now,
  });
  // Must not replace another shop's operation with the same id.
  await tx.run(sql`${noted} WHERE tenant_id = ${tenantId}`);
}

/** Invalid values are the device's fault, and refused. Any other error is the server's. */
function asRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  if (error instanceof WireFormatError) return unstorable(error.message);
  if (error instanceof InvalidDataError || error instanceof SqlError) return unstorable(error.name);
  throw error;
}

const unstorable = (detail: string) => new Refusal(422, 'validation_failed', { detail });

/** Groups operations by action. An operation without a group is an action of its own. */
function groupsOf(batch: readonly PushOperation[]): PushOperation[][] {
  const groups: PushOperation[][] = [];
  for (const operation of batch) {
    const same =
      operation.group_id !== null && groups.find(([first]) => first?.group_id === operation.group_id);
    if (same) same.push(operation);
    else groups.push([operation]);
  }
  return groups;
}
