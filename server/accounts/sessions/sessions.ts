import { newId } from '#core/data/new-id.ts';
import { uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader, Transaction, Writer } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { devices } from '#core/db/tables/devices.ts';
import { insert, update } from '#core/db/write.ts';
import { DAY } from '#core/time/durations.ts';
import type { ServerContext } from '../../context.ts';
import { hashOf, newToken } from '../../http/hash.ts';
import { Refusal } from '../../http/refusal.ts';
import { notify } from '../../notifications/notify.ts';
import { newDevice, newDeviceIs } from '../../notifications/texts.ts';
import { sessions } from '../../store/server-tables.ts';
import { noteRights } from '../../sync/rights/held-rights.ts';
import type { Member } from '../member.ts';
import { asMember, mayWork, type StaffMember, staffWhere } from '../staff.ts';
import { type Device, orderAgainst } from './devices.ts';
import { explainEndedSession } from './ended-session.ts';

/** A device that stays away for longer has to sign in again. */
const REFRESH_LIFETIME = 60 * DAY;

/** Marks a session whose first tokens have not been used yet. */
const NONE_BEFORE = '';

type Session = Row<typeof sessions>;

/**
 * Signs a member in on a device, and returns everything that the app stores of it. The device's earlier session stays
 * valid until the new one is used, because the answer may get lost.
 */
export async function openSession(
  tx: Transaction,
  context: ServerContext,
  staff: StaffMember,
  device: Device,
) {
  const now = context.now();
  const { columns, answer } = newTokens(context);
  const owner = { tenantId: staff.shop.id, userId: staff.user.id, deviceId: device.id };
  await tellOfNewDevice(tx, staff, device, now);
  const unused = { formerRefreshHash: NONE_BEFORE };
  await tx.run(insert(sessions, { id: newId(now), ...owner, ...columns, ...unused, createdAt: now }));
  // Noted now, because the member may work without a connection before the device makes its first request.
  await noteRights(tx, asMember(staff, device.id), now);
  return { ...answer, ...(await profileOf(tx, staff, device)) };
}

/** Tells a member who already has other devices that somebody signed in as them on a new one. */
async function tellOfNewDevice(tx: Transaction, staff: StaffMember, device: Device, now: number) {
  const { id: userId } = staff.user;
  const elsewhere = sql`user_id = ${userId} AND device_id <> ${device.id} AND refresh_expires_at > ${now}`;
  if (!(await findSession(tx, elsewhere))) return;
  await notify({ tx, tenantId: staff.shop.id, now }, [staff], {
    event: 'security_alert',
    subject: device.id,
    title: newDevice,
    body: newDeviceIs,
    values: { device: device.name },
  });
}

/**
 * Renews the tokens of a session. The old refresh token works until the new ones are used, because the answer that
 * brings them may get lost.
 */
export function renewSession(context: ServerContext, refreshToken: string) {
  const hash = hashOf(refreshToken);
  return context.database.transaction(async (tx) => {
    const session = await findSession(tx, sql`${hash} IN (refresh_hash, former_refresh_hash)`);
    if (!session) throw new Refusal(401, 'unauthenticated');
    await memberOf(tx, context, session);
    if (session.refreshExpiresAt <= context.now()) throw await explainEndedSession(tx, context, session);
    const { columns, answer } = newTokens(context);
    await tx.run(update(sessions, { ...columns, formerRefreshHash: hash }, sql`id = ${session.id}`));
    return answer;
  });
}

/** The member who makes a request, found by their access token. */
export async function memberWith(context: ServerContext, accessToken: string) {
  const { database, now } = context;
  const session = await findSession(database, sql`access_hash = ${hashOf(accessToken)}`);
  if (!session) throw new Refusal(401, 'unauthenticated');
  const member = await memberOf(database, context, session);
  if (session.accessExpiresAt <= now()) throw new Refusal(401, 'token_expired');
  if (session.formerRefreshHash !== null) await noteFirstUse(context, session);
  return member;
}

/**
 * Called when the new tokens are used for the first time, which proves that they arrived: ends the old refresh token
 * and the device's earlier sessions.
 */
async function noteFirstUse(
  { database, now }: ServerContext,
  { id, deviceId, createdAt }: Session,
): Promise<void> {
  const former = sql`device_id = ${deviceId} AND id <> ${id} AND created_at <= ${createdAt}`;
  await database.transaction(async (tx) => {
    await tx.run(update(sessions, { formerRefreshHash: null }, sql`id = ${id}`));
    await tx.run(sql`DELETE FROM ${sessions} WHERE ${former} AND access_expires_at <= ${now()}`);
    // The earlier session cannot be renewed, but requests under way may still finish.
    await tx.run(update(sessions, { refreshExpiresAt: now() }, former));
  });
}

/**
 * Ends sessions: ``endSessions(tx, sql`user_id = ${userId}`)``. Their rows stay, so that a device that uses one is told
 * why it ended.
 */
export async function endSessions(write: Writer, which: Sql): Promise<void> {
  await write.run(update(sessions, { accessExpiresAt: 0, refreshExpiresAt: 0 }, which));
}

function findSession(read: Reader, condition: Sql): Promise<Session | undefined> {
  return read.first(sql`SELECT * FROM ${sessions} WHERE ${condition}`, sessions);
}

async function memberOf(read: Reader, context: ServerContext, session: Session) {
  const { userId, deviceId } = session;
  const device = await read.first(sql`SELECT * FROM ${devices} WHERE id = ${deviceId}`, devices);
  // Also told to an expired session: a device that was away for long must still erase its data.
  if (device?.revokedAt) throw orderAgainst(device);
  const [staff] = await staffWhere(read, sql`user.id = ${userId}`);
  if (!staff || !mayWork(staff, context.now())) throw await explainEndedSession(read, context, session);
  return asMember(staff, deviceId);
}

function newTokens({ now, accessLifetime }: ServerContext) {
  const accessToken = newToken();
  const accessExpiresAt = now() + accessLifetime;
  const refreshToken = newToken();
  const refreshExpiresAt = now() + REFRESH_LIFETIME;
  return {
    columns: {
      accessHash: hashOf(accessToken),
      accessExpiresAt,
      refreshHash: hashOf(refreshToken),
      refreshExpiresAt,
    },
    answer: {
      access_token: accessToken,
      expires_at: new Date(accessExpiresAt).toISOString(),
      refresh_token: refreshToken,
      refresh_expires_at: new Date(refreshExpiresAt).toISOString(),
    },
  };
}

async function profileOf(read: Reader, staff: StaffMember, device: Device) {
  const { user, credentials, role, shop } = staff;
  const member = asMember(staff, device.id);
  const { permissions, branchIds, highestDiscount, statusTargets } = member;
  return {
    user: {
      id: user.id,
      name: user.name,
      phone: user.phone,
      locale: user.locale,
      is_owner: user.isOwner,
      roles: [role.name],
      permissions: [...permissions],
      permissions_version: user.permissionsVersion,
      max_discount_percent: highestDiscount ?? null,
      status_targets: statusTargets ?? null,
      credentials_version: user.credentialsVersion,
      branch_scope: branchIds,
      // The first branch is the one that they usually work in.
      branch_ids: branchIds.length > 0 ? branchIds : await allBranches(read, member),
      two_factor_enabled: credentials.twoFactorSecret !== null,
      has_password: credentials.passwordHash !== null,
      has_pin: credentials.pinHash !== null,
      password_change_required: credentials.passwordChangeRequired,
    },
    tenant: {
      id: shop.id,
      name: shop.name,
      slug: shop.slug,
      currency: shop.currency,
      locale: shop.locale,
      timezone: shop.timezone,
    },
    device: { id: device.id, device_code: device.deviceCode, name: device.name },
  };
}

async function allBranches(read: Reader, { tenantId, usualBranchId = null }: Member): Promise<string[]> {
  const rows = await read.all(
    sql`SELECT id FROM ${branches} WHERE ${liveRowsOf(tenantId)} AND is_active
        ORDER BY id IS ${usualBranchId} DESC, is_default DESC, name`,
    { id: uuid() },
  );
  return rows.map(({ id }) => id);
}
