import { permissions as allPermissions, type Permission } from '#core/auth/permissions.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { readObject } from '#core/data/json.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { upsert } from '#core/db/write.ts';
import { debtRestrictedSetting } from '#core/shop/debts-restricted.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { DAY } from '#core/time/durations.ts';
import type { Member } from '../../accounts/member.ts';
import { deviceMembers } from '../../store/server-tables.ts';

/** The rights that a member had on a device. Those that they have lost since count until a time. */
type HeldRights = Readonly<Record<string, number | null>>;

/**
 * How long a device that is back has to send what was done on it before it could hear of a lost right. Where the line is bad,
 * it may be gone again before half of that has left.
 */
const TIME_TO_SEND = DAY;

/**
 * What somebody did without a connection, with a right that they had as far as their device knew, stays. So a right that
 * is gone counts on until the device has been back for a while. Nobody has to note when a role changes, and no clock of a
 * device is believed.
 */
function heldRights(before: HeldRights, rights: readonly string[], now: number): HeldRights {
  const lost = Object.entries(before).flatMap(([right, until]): [string, number][] =>
    until !== null && until <= now ? [] : [[right, until ?? now + TIME_TO_SEND]],
  );
  return { ...Object.fromEntries(lost), ...Object.fromEntries(rights.map((right) => [right, null])) };
}

/** To move a repair to a status, to work in a branch, or to give a discount, is a right like any other here. */
const toStatus = (status: CaseStatus) => `to:${status}`;
const inBranch = (id: string) => `in:${id}`;
const everywhere = inBranch('*');
const discountOf = (percent: number) => `off:${percent}`;

type Held = Pick<Member, 'permissions' | 'statusTargets' | 'branchIds' | 'highestDiscount'>;

/** Brings to mind what a member may do on their device, now that they are heard of there. */
export async function noteRights(write: Writer, member: Member, now: number): Promise<Held> {
  const { deviceId, userId } = member;
  const known = await write.first(
    sql`SELECT * FROM ${deviceMembers} WHERE device_id = ${deviceId} AND user_id = ${userId}`,
    deviceMembers,
  );
  const before = readObject(known?.rights) as HeldRights;
  // Older notes say nothing of branches: the member may have been moved since.
  const saysWhere = !known || after('in:', Object.keys(before)).length > 0;
  const heldBefore = saysWhere ? before : { ...before, [everywhere]: null };
  const rights = heldRights(heldBefore, await rightsNow(write, member), now);
  if (!sameValue(rights, before)) {
    await write.run(upsert(deviceMembers, { deviceId, userId, rights: JSON.stringify(rights) }));
  }
  const held = Object.keys(rights);
  return {
    permissions: new Set(allPermissions.filter((permission) => permission in rights)),
    statusTargets: caseStatuses.all.filter((status) => toStatus(status) in rights),
    branchIds: branchesAmong(held),
    highestDiscount: Math.max(...after('off:', held).map(Number)),
  };
}

async function rightsNow(read: Reader, member: Member): Promise<string[]> {
  const {
    tenantId,
    permissions,
    branchIds,
    statusTargets = caseStatuses.all,
    highestDiscount = 100,
  } = member;
  const leaveDebts = !debtRestrictedSetting.of(await readTenantSettings(read, tenantId));
  return [
    ...permissions,
    // What the shop leaves to everybody may be left to some by the time it hears of it.
    ...(leaveDebts ? (['cases.close_with_debt'] satisfies Permission[]) : []),
    ...statusTargets.map(toStatus),
    ...(branchIds.length > 0 ? branchIds.map(inBranch) : [everywhere]),
    discountOf(highestDiscount),
  ];
}

/** Where the members of a device work, or did when they were last heard of there; none means everywhere. */
export async function branchesHeldOn(read: Reader, deviceId: string, now: number): Promise<string[]> {
  const members = await read.all(
    sql`SELECT * FROM ${deviceMembers} WHERE device_id = ${deviceId}`,
    deviceMembers,
  );
  const held = members.flatMap(({ rights }) => Object.entries(readObject(rights) as HeldRights));
  return branchesAmong(held.flatMap(([right, until]) => (until === null || until > now ? right : [])));
}

function branchesAmong(rights: readonly string[]): string[] {
  return rights.includes(everywhere) ? [] : after('in:', rights);
}

function after(kind: string, rights: readonly string[]): string[] {
  return rights.flatMap((right) => (right.startsWith(kind) ? right.slice(kind.length) : []));
}
