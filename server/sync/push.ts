import type { Database, Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { upsert } from '#core/db/write.ts';
import type { Member } from '../accounts/member.ts';
import { asOfNow } from '../customers/late-changes.ts';
import { Refusal } from '../http/refusal.ts';
import { tellOfChanges, tellOfConflict } from '../notifications/tell-of-changes.ts';
import { type Rule, settle } from '../rules/settle.ts';
import { operations } from '../store/server-tables.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { applyOperation, Conflict, type Step } from './apply-operation.ts';
import type { OperationResult, PushOperation } from './operation.ts';
import { currentVersion } from './pull.ts';
import { resendGuesses } from './resend-guesses.ts';
import { visibleRow } from './visible-rows.ts';

export interface ShopRules {
  /** In the order in which figures follow from each other. */
  readonly rules: readonly Rule[];
  /** By table, what an operation does beyond writing its values. */
  readonly steps: Readonly<Record<string, Step>>;
}

/**
 * Carries out what a device did, in order. What one action wrote is taken whole or not at all, and nothing twice: an
 * operation that comes again is answered from memory.
 */
export async function pushOperations(
  database: Database,
  member: Member,
  batch: readonly PushOperation[],
  shopRules: ShopRules,
  now: () => number,
): Promise<OperationResult[]> {
  const results: OperationResult[] = [];
  for (const group of groupsOf(batch)) {
    try {
      results.push(...(await database.transaction((tx) => applyGroup(tx, member, group, shopRules, now()))));
    } catch (error) {
      if (!(error instanceof GroupRefused)) throw error;
      results.push(...(await database.transaction((tx) => refuseGroup(tx, member, group, error, now()))));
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
  tx: Transaction,
  member: Member,
  group: readonly PushOperation[],
  { rules, steps }: ShopRules,
  now: number,
): Promise<OperationResult[]> {
  const shop = new ShopWriter(tx, member.tenantId, now);
  const versionBefore = await currentVersion(tx, member.tenantId);
  const results: OperationResult[] = [];
  const carriedOut: PushOperation[] = [];
  for (const operation of group) {
    const known = await knownResult(tx, member, operation);
    if (known) {
      results.push(known);
      continue;
    }
    try {
      const current = await asOfNow(shop, operation);
      const result = await applyOperation(shop, member, current, steps[operation.entity]);
      await remember(tx, member, current, result, now);
      results.push(result);
      carriedOut.push(current);
    } catch (error) {
      throw new GroupRefused(operation, asRefusal(error));
    }
  }
  await settle(shop, rules);
  await resendGuesses(shop, carriedOut, versionBefore);
  await tellOfChanges(shop, carriedOut);
  return results;
}

/** The device learns which of its operations the shop refused, and gets the row as it stands. */
async function refuseGroup(
  tx: Transaction,
  member: Member,
  group: readonly PushOperation[],
  { operation: culprit, refusal }: GroupRefused,
  now: number,
): Promise<OperationResult[]> {
  const results: OperationResult[] = [];
  for (const operation of group) {
    // A part of a large action may have been taken before.
    const known = await knownResult(tx, member, operation);
    if (known) {
      results.push(known);
      continue;
    }
    const guilty = operation === culprit;
    const row = await visibleRow(tx, member, operation.entity, operation.entity_id);
    const result: OperationResult = {
      op_id: operation.op_id,
      // Of a new row that the shop does not take there is nothing to compare: the device forgets it.
      status: guilty && refusal instanceof Conflict && row ? 'conflict' : 'rejected',
      code: guilty ? refusal.code : 'sync_group_failed',
      ...(row && { server_row: row }),
    };
    await remember(tx, member, operation, result, now);
    results.push(result);
  }
  const shop = new ShopWriter(tx, member.tenantId, now);
  await resendGuesses(shop, group, await currentVersion(tx, member.tenantId), { isRefused: true });
  if (refusal instanceof Conflict) await tellOfConflict(shop, culprit);
  return results;
}

/** What became of an operation that came before. */
async function knownResult(
  tx: Transaction,
  { tenantId }: Member,
  { op_id: opId }: PushOperation,
): Promise<OperationResult | undefined> {
  const known = await tx.first(
    sql`SELECT * FROM ${operations} WHERE op_id = ${opId} AND tenant_id = ${tenantId}`,
    operations,
  );
  if (!known) return undefined;
  const result = JSON.parse(known.result) as OperationResult;
  return result.status === 'applied' ? { ...result, status: 'duplicate' } : result;
}

async function remember(
  tx: Transaction,
  { tenantId, deviceId }: Member,
  operation: PushOperation,
  result: OperationResult,
  now: number,
): Promise<void> {
  await tx.run(
    upsert(operations, {
      opId: operation.op_id,
      tenantId,
      deviceId,
      status: result.status,
      operation: JSON.stringify(operation),
      result: JSON.stringify(result),
      receivedAt: now,
    }),
  );
}

function asRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  // A value that does not fit its column, or a row that breaks a constraint.
  if (error instanceof Error && ['FormatException', 'InvalidDataError', 'SqlError'].includes(error.name)) {
    return new Refusal(422, 'validation_failed', {
      detail: error.name === 'FormatException' ? error.message : error.name,
    });
  }
  throw error;
}

/** Operations of one action stand together; one without a group stands alone. */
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
