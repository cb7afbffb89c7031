import { uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';
import { newValues } from '#core/sync/rights/accepted-values.ts';
import type { Change, Writers } from '#core/sync/rights/asked.ts';
import { findForbidden } from '#core/sync/rights/find-forbidden.ts';
import { type Member, may, worksIn } from '../../accounts/member.ts';
import { asMemberNow, staffWhere } from '../../accounts/staff.ts';
import { Refusal } from '../../http/refusal.ts';
import { deviceMembers } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../operation.ts';
import { noteRights } from './held-rights.ts';
import { refuseUnsound } from './refuse-unsound.ts';

interface Pushed {
  readonly operation: PushOperation;
  readonly action: readonly PushOperation[];
  /** The row before the operation. Undefined if the operation creates it. */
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
 * Refuses a change that neither its author nor its sender may make. They can differ, because members share devices, and
 * one may send what another did offline.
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
    // The rights of the author, and recently lost ones, are only read if the sender's own rights are not enough.
    const refusal = await refusalOf(writersOf(await everybodyBehind(shop, sender, pushed.operation)));
    if (refusal) throw refusal;
  }
  await refuseUnsound(table, pushed.operation.op, { shop, values });
}

/**
 * Refuses changes in the name of somebody who has never signed in on this device. A device that an owner has used may
 * send changes of all members: owners restore backups of lost devices on it.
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

/**
 * Refuses new entries in a branch where nobody behind the change works, unless they belong to a repair of that branch.
 */
async function refusalOfPlace(
  { sync }: SyncedTable,
  { shop, values: { branchId, caseId }, writers }: ChangeHere,
): Promise<Refusal | undefined> {
  if (sync.scope !== 'own' || typeof branchId !== 'string' || writers.worksIn(branchId)) return undefined;
  const repair = typeof caseId === 'string' ? await shop.read(cases, caseId) : undefined;
  return repair?.branchId === branchId ? undefined : new Refusal(403, 'branch_not_allowed');
}

/** The combined rights of several members. */
export function writersOf(members: readonly Member[]): WritersHere {
  const limits = members.map(({ highestDiscount }) => highestDiscount);
  const reaches = members.map(({ statusTargets }) => statusTargets);
  return {
    userIds: members.map(({ userId }) => userId),
    may: (permission) => members.some((member) => may(member, permission)),
    highestDiscount: limits.includes(undefined) ? undefined : Math.max(...(limits as number[])),
    statusTargets: reaches.includes(undefined) ? undefined : reaches.flatMap((targets) => targets ?? []),
    worksIn: (branchId) => members.some((member) => worksIn(member, branchId)),
  };
}

/** The sender and the author of a change, with the rights that they had on the device. */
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
 * The author of an operation, if they have ever signed in on this device. If it comes from a backup, the owner who
 * restored it is added, because the author's rights on the lost device are unknown.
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
  return behind.flatMap((one) => (one && one.user.id !== senderId ? asMemberNow(one, deviceId, now) : []));
}
