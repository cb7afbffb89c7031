import { permissions as allPermissions, type Permission } from '#core/auth/permissions.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { readObject } from '#core/data/json.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { upsert } from '#core/db/write.ts';
import { currencies } from '#core/money/currency.ts';
import { beginBill } from '#core/money/visit-bill.ts';
import { debtRestrictedSetting } from '#core/shop/debts-restricted.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { DAY } from '#core/time/durations.ts';
import { staffOn, withWholeDevice } from '../../accounts/device-members.ts';
import type { Member } from '../../accounts/member.ts';
import { asMemberNow } from '../../accounts/staff.ts';
import { deviceMembers } from '../../store/server-tables.ts';

/** The rights of a member on a device. Rights that were taken away have the time until which they still count. */
type HeldRights = Readonly<Record<string, number | null>>;

/**
 * How long a device has to send its old changes after it is back online. A bad connection may break off several times
 * in between.
 */
const TIME_TO_SEND = DAY;

/**
 * Changes that a member made offline, with a right that their device believed they had, must be accepted. So a lost
 * right still counts until the device has been back online for a while. This needs no record of when roles changed, and
 * does not rely on the device's clock.
 */
function heldRights(before: HeldRights, rights: readonly string[], now: number): HeldRights {
  const lost = Object.entries(before).flatMap(([right, until]): [string, number][] =>
    until !== null && until <= now ? [] : [[right, until ?? now + TIME_TO_SEND]],
  );
  return { ...Object.fromEntries(lost), ...Object.fromEntries(rights.map((right) => [right, null])) };
}

/** Statuses, branches and discounts are stored as rights as well. */
const toStatus = (status: CaseStatus) => `to:${status}`;
const inBranch = (id: string) => `in:${id}`;
const everywhere = inBranch('*');
/** The terms by which a device bills the repairs that it takes in. */
const billing = (bill: string) => `bills:${bill}`;
const discountOf = (percent: number) => `off:${percent}`;

type Held = Pick<Member, 'permissions' | 'statusTargets' | 'branchIds' | 'highestDiscount'>;

/** Updates and returns what a member may do on their device. Called whenever the device contacts the server. */
export async function noteRights(write: Writer, member: Member, now: number): Promise<Held> {
  const { deviceId, userId } = member;
  const known = await write.first(
    sql`SELECT * FROM ${deviceMembers} WHERE device_id = ${deviceId} AND user_id = ${userId}`,
    deviceMembers,
  );
  const before = readObject(known?.rights) as HeldRights;
  // Older records do not contain branches. The member may have worked anywhere then.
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

/**
 * Does so for everybody who uses a device, whoever is signed in there: it hears of all of them, so none of them has their
 * former rights for long.
 */
export async function noteRightsOn(write: Writer, deviceId: string, now: number): Promise<void> {
  for (const one of await staffOn(write, [deviceId]))
    await noteRights(write, asMemberNow(one, deviceId, now), now);
}

async function rightsNow(read: Reader, member: Member): Promise<string[]> {
  const {
    tenantId,
    permissions,
    branchIds,
    statusTargets = caseStatuses.all,
    highestDiscount = 100,
  } = member;
  const settings = await readTenantSettings(read, tenantId);
  const leaveDebts = !debtRestrictedSetting.of(settings);
  const bills = currencies.map((currency) => beginBill(priceSettingsOf(settings, currency)));
  return [
    ...permissions,
    // Everybody has this right unless the shop restricts it. It is stored, so that a later restriction does not affect
    // earlier work.
    ...(leaveDebts ? (['cases.close_with_debt'] satisfies Permission[]) : []),
    ...statusTargets.map(toStatus),
    ...(branchIds.length > 0 ? branchIds.map(inBranch) : [everywhere]),
    discountOf(highestDiscount),
    ...bills.map(billing),
  ];
}

/** All branches in which a device's members work, or worked until recently. An empty list means all. */
export async function branchesHeldOn(read: Reader, deviceId: string, now: number): Promise<string[]> {
  return branchesAmong(await heldOn(read, deviceId, now));
}

/** The terms by which a device may have billed its repairs. */
export async function termsHeldOn(read: Reader, deviceId: string, now: number): Promise<string[]> {
  return after('bills:', await heldOn(read, deviceId, now));
}

/**
 * The member, with everything that anybody could do on their device, wherever they worked. Files and unlock codes are
 * sent after the rows they belong to, and their author may have got another role or branch since.
 */
export async function withHeldRights(read: Reader, member: Member, now: number): Promise<Member> {
  const everybody = await withWholeDevice(read, member);
  const held = await heldOn(read, member.deviceId, now);
  const former = allPermissions.filter((permission) => held.includes(permission));
  return { ...everybody, permissions: new Set([...everybody.permissions, ...former]), branchIds: [] };
}

async function heldOn(read: Reader, deviceId: string, now: number): Promise<string[]> {
  const members = await read.all(
    sql`SELECT * FROM ${deviceMembers} WHERE device_id = ${deviceId}`,
    deviceMembers,
  );
  const held = members.flatMap(({ rights }) => Object.entries(readObject(rights) as HeldRights));
  return held.flatMap(([right, until]) => (until === null || until > now ? right : []));
}

function branchesAmong(rights: readonly string[]): string[] {
  return rights.includes(everywhere) ? [] : after('in:', rights);
}

function after(kind: string, rights: readonly string[]): string[] {
  return rights.flatMap((right) => (right.startsWith(kind) ? right.slice(kind.length) : []));
}
