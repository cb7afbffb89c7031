import { uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';
import { newValues } from '#core/sync/rights/accepted-values.ts';
import type { Change, Writers } from '#core/sync/rights/asked.ts';
import { findForbidden } from '#core/sync/rights/find-forbidden.ts';
import { type Member, may } from '../../accounts/member.ts';
import { asMember, mayWork, staffWhere } from '../../accounts/staff.ts';
import { Refusal } from '../../http/refusal.ts';
import { deviceMembers } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../operation.ts';
import { noteRights } from './held-rights.ts';
import { refuseUnsound } from './refuse-unsound.ts';

interface Pushed {
  readonly operation: PushOperation;
  /** All that the device wrote with it. */
  readonly action: readonly PushOperation[];
  /** The row as it stood; nothing where the operation makes it. */
  readonly before: SyncedRow | undefined;
}

interface WritersHere extends Writers {
  readonly worksIn: (branchId: string) => boolean;
}

interface ChangeHere extends Change {
  readonly shop: ShopWriter;
  readonly writers: WritersHere;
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
  const values = newValues(table, pushed.operation, pushed.before);
  await refuseBorrowedNames(shop.tx, sender, pushed.operation, values);
  const refusalOf = (writers: WritersHere) =>
    findRefusal(table, { ...pushed, shop, read: shop.tx, values, writers });
  if (await refusalOf(writersOf([sender]))) {
    // Few changes need a look at who else is behind them, and at what they could do at the time.
    const refusal = await refusalOf(writersOf(await everybodyBehind(shop, sender, pushed.operation)));
    if (refusal) throw refusal;
  }
  await refuseUnsound(table, pushed.operation.op, { shop, values });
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

async function findRefusal(table: SyncedTable, change: ChangeHere): Promise<Refusal | undefined> {
  const code = await findForbidden(table, change);
  return code ? new Refusal(403, code) : refusalOfPlace(table, change);
}

/** Nobody books anything in a branch that they do not work in, unless it is for a repair of that branch. */
async function refusalOfPlace(
  { sync }: SyncedTable,
  { shop, values: { branchId, caseId }, writers }: ChangeHere,
): Promise<Refusal | undefined> {
  if (sync.scope !== 'own' || typeof branchId !== 'string' || writers.worksIn(branchId)) return undefined;
  const repair = typeof caseId === 'string' ? await shop.read(cases, caseId) : undefined;
  return repair?.branchId === branchId ? undefined : new Refusal(403, 'branch_not_allowed');
}

/** What several may do together. */
export function writersOf(members: readonly Member[]): WritersHere {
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
async function everybodyBehind(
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
