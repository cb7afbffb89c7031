import { sameValue } from '#core/data/same-value.ts';
import { uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Operation, SyncedRow, SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { type Member, may } from '../../accounts/member.ts';
import { asMember, mayWork, staffWhere } from '../../accounts/staff.ts';
import { Refusal } from '../../http/refusal.ts';
import { deviceMembers } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { acceptedValues } from '../accepted-values.ts';
import type { PushOperation } from '../operation.ts';
import { writingRights } from '../writing-rights.ts';
import type { Asked, Change, Who, Writers, WritingRight } from './asked.ts';
import { noteRights } from './held-rights.ts';

interface Pushed {
  readonly operation: PushOperation;
  /** The row as it stood; nothing where the operation makes it. */
  readonly before: SyncedRow | undefined;
}

/**
 * Refuses what neither its author may do nor who sends it: members take turns on a device, and one of them sends what
 * another did there without the server.
 */
export async function refuseForbidden(
  shop: ShopWriter,
  sender: Member,
  table: SyncedTable,
  pushed: Pushed,
): Promise<void> {
  const values = newValues(table, pushed);
  await refuseBorrowedNames(shop.tx, sender, pushed.operation, values);
  const refusalOf = (writers: Writers) => findRefusal(table, { ...pushed, shop, values, writers });
  if (!(await refusalOf(writersOf([sender])))) return;
  // Few changes need a look at who else is behind them, and at what they could do at the time.
  const refusal = await refusalOf(writersOf(await everybodyBehind(shop, sender, pushed.operation)));
  if (refusal) throw refusal;
}

/**
 * Who did something, and whom the row names for it, has signed in on the device at some time. That is all that it can show:
 * between its own members it is believed. Where the owner was, that is everybody's: they bring back there what a lost device
 * had not sent, and whoever takes over from them sends the rest of it.
 */
export async function refuseBorrowedNames(
  read: Reader,
  { tenantId, userId, deviceId, isOwner }: Member,
  { user_id: author }: PushOperation,
  values: Change['values'] = {},
): Promise<void> {
  const named = Object.entries(values).flatMap(([field, value]) =>
    /^userId$|By$/.test(field) && typeof value === 'string' ? [value] : [],
  );
  const others = [...new Set([author, ...named])].filter((id) => id !== userId);
  if (others.length === 0) return;
  const here = sql`SELECT user_id FROM ${deviceMembers} WHERE device_id = ${deviceId}`;
  const wasOwnerHere = sql`${isOwner} OR EXISTS (SELECT 1 FROM ${users} WHERE is_owner AND id IN (${here}))`;
  const known = await read.all(
    sql`${here} AND user_id IN ${others}
        UNION SELECT id FROM ${users} WHERE tenant_id = ${tenantId} AND id IN ${others} AND (${wasOwnerHere})`,
    { userId: uuid() },
  );
  if (known.length < others.length) throw new Refusal(403, 'permission_denied');
}

/** What the row does not say already. */
export function newValues(
  table: SyncedTable,
  { operation, before }: Pushed,
): Readonly<Record<string, SqlValue>> {
  const stored = before as unknown as Readonly<Record<string, SqlValue>> | undefined;
  const { values } = acceptedValues(table, operation);
  const isNews = ([field, value]: [string, SqlValue]) => {
    const preset = table.columns[field]!.default ?? null;
    return !sameValue(value, stored ? stored[field] : preset);
  };
  return Object.fromEntries(Object.entries(values).filter(isNews));
}

/** The first thing about a change that those behind it may not do. */
async function findRefusal(table: SyncedTable, change: Change): Promise<Refusal | undefined> {
  const { who, columns, ...right } = rightFor(change.operation);
  const row = { ...right, who: whoFor(who, table, change) };
  let refusal = await refusalBy(row, 'sync_op_unsupported', change);
  for (const [field, value] of Object.entries(change.values)) {
    const asked = isFixed(table, change.operation, field)
      ? 'nobody'
      : (columns?.[field] ?? columns?.others ?? 'everybody');
    refusal ??= await refusalBy(askedBy(asked), 'sync_field_not_writable', change, value);
  }
  return refusal ?? (await refusalOfPlace(table, change));
}

/** Nobody books anything in a branch that they do not work in, unless it is for a repair of that branch. */
async function refusalOfPlace(
  { sync }: SyncedTable,
  { shop, values: { branchId, caseId }, writers }: Change,
): Promise<Refusal | undefined> {
  if (sync.scope !== 'own' || typeof branchId !== 'string' || writers.worksIn(branchId)) return undefined;
  const repair = typeof caseId === 'string' ? await shop.read(cases, caseId) : undefined;
  return repair?.branchId === branchId ? undefined : new Refusal(403, 'branch_not_allowed');
}

function rightFor({ entity, op }: PushOperation): WritingRight {
  return askedBy(writingRights.get(entity)?.[op as Operation] ?? 'nobody');
}

/** A right alone is written without more around it. */
function askedBy<A extends object>(asked: Who | A): { who: Who } | A {
  return typeof asked === 'string' || Array.isArray(asked) ? { who: asked as Who } : (asked as A);
}

function whoFor(who: WritingRight['who'], { columns }: SyncedTable, { operation, values }: Change): Who {
  if (typeof who === 'string' || !('kind' in who)) return who;
  const { kind, rights } = who;
  const code = typeof kind === 'string' ? (values[kind] ?? columns[kind]!.default) : kind(operation);
  return rights[String(code)] ?? 'nobody';
}

/**
 * The status of a row that moves from one to the next changes by such a move alone, and a move changes nothing else. What
 * belongs to a repair or a quote stays there.
 */
function isFixed({ columns, sync }: SyncedTable, { op }: PushOperation, field: string): boolean {
  if (op === 'transition') return field !== 'status';
  if (op === 'update' && typeof sync.scope === 'object' && field === sync.scope.via) return true;
  return columns[field]!.policy === 'stateMachine' && sync.operations.includes('transition');
}

/** `closed` is what the shop says of something that nobody may do. */
async function refusalBy(
  { who, unless, also, code }: Asked,
  closed: string,
  change: Change,
  value?: SqlValue,
): Promise<Refusal | undefined> {
  const isOffered = who === 'everybody' || (who !== 'nobody' && who.some(change.writers.may));
  if (!isOffered && !(await unless?.(change, value))) {
    return new Refusal(403, code ?? (who === 'nobody' ? closed : 'permission_denied'));
  }
  return also && refusalBy(also, closed, change, value);
}

function writersOf(members: readonly Member[]): Writers {
  const limits = members.map(({ highestDiscount }) => highestDiscount);
  const reaches = members.map(({ statusTargets }) => statusTargets);
  return {
    userIds: members.map(({ userId }) => userId),
    may: (permission) => members.some((member) => may(member, permission)),
    highestDiscount: limits.includes(undefined) ? undefined : Math.max(...(limits as number[])),
    statusTargets: reaches.includes(undefined) ? undefined : reaches.flatMap((targets) => targets ?? []),
    worksIn: (id) => members.some(({ branchIds }) => branchIds.length === 0 || branchIds.includes(id)),
  };
}

/** The sender and the author, each with the rights that they had on the device. */
export async function everybodyBehind(
  { tx, now }: ShopWriter,
  sender: Member,
  operation: PushOperation,
): Promise<Member[]> {
  const members = [sender, ...(await authorsOf(tx, sender, operation, now))];
  const held = members.map(async (member) => ({ ...member, ...(await noteRights(tx, member, now)) }));
  return Promise.all(held);
}

/**
 * Who did it, if they ever signed in on that device: nobody can borrow the rights of somebody who was never there. For what
 * came out of a backup the owner stands who brought it: what its author could do on the lost device is not known here.
 */
async function authorsOf(
  read: Reader,
  { tenantId, deviceId, userId: senderId }: Member,
  { user_id: userId, from_backup: isFromBackup = false }: PushOperation,
  now: number,
): Promise<Member[]> {
  const here = await staffWhere(
    read,
    sql`(user.id = ${userId} OR user.is_owner) AND user.tenant_id = ${tenantId}
        AND user.id IN (SELECT user_id FROM ${deviceMembers} WHERE device_id = ${deviceId})`,
  );
  const author = here.find(({ user }) => user.id === userId);
  const owner = here.find(({ user }) => user.isOwner);
  const behind = isFromBackup || !author ? [author, owner] : [author];
  return behind.flatMap((one) => {
    if (!one || one.user.id === senderId) return [];
    const member = asMember(one, deviceId);
    return mayWork(one, now) ? member : { ...member, isOwner: false, permissions: new Set<never>() };
  });
}
