import { permissions as allPermissions } from '#core/auth/permissions.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { readObject } from '#core/data/json.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { upsert } from '#core/db/write.ts';
import { HOUR } from '#core/time/durations.ts';
import type { Member } from '../../accounts/member.ts';
import { deviceMembers } from '../../store/server-tables.ts';

/** The rights that a member had on a device. Those that they have lost since count until a time. */
export type HeldRights = Readonly<Record<string, number | null>>;

/** How long a device that is back has to send what was done on it before it could hear of a lost right. */
const TIME_TO_SEND = HOUR;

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

/** To move a repair to a status, or to work in a branch, is a right like any other here. */
const toStatus = (status: CaseStatus) => `to:${status}`;
const inBranch = (id: string) => `in:${id}`;
const everywhere = inBranch('*');

/** Brings to mind what a member may do on their device, now that they are heard of there. */
export async function noteRights(
  write: Writer,
  { deviceId, userId, permissions, statusTargets = caseStatuses.all, branchIds }: Member,
  now: number,
): Promise<Pick<Member, 'permissions' | 'statusTargets' | 'branchIds'>> {
  const known = await write.first(
    sql`SELECT * FROM ${deviceMembers} WHERE device_id = ${deviceId} AND user_id = ${userId}`,
    deviceMembers,
  );
  const before = readObject(known?.rights) as HeldRights;
  const places = branchIds.length > 0 ? branchIds.map(inBranch) : [everywhere];
  const rights = heldRights(before, [...permissions, ...statusTargets.map(toStatus), ...places], now);
  if (!sameValue(rights, before)) {
    await write.run(upsert(deviceMembers, { deviceId, userId, rights: JSON.stringify(rights) }));
  }
  return {
    permissions: new Set(allPermissions.filter((permission) => permission in rights)),
    statusTargets: caseStatuses.all.filter((status) => toStatus(status) in rights),
    branchIds: branchesAmong(Object.keys(rights)),
  };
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
  return rights.includes(everywhere) ? [] : rights.flatMap((right) => /^in:(.+)$/.exec(right)?.[1] ?? []);
}
