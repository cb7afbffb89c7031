/*
 * Translates a session between its typed form, with camelCase names and millisecond times, and the
 * plain JSON form with snake_case names. Reading checks each part on the way in: ids and the
 * access token go through `required`, while other fields fall back to undefined, an empty value or
 * a default. Writing mirrors it, so a field added to one direction needs its counterpart in the
 * other.
 */
import type { JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { isoText, numberOf, objectOf, textOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import type { AuthSession, SessionDevice, SessionTenant, SessionUser } from './session.ts';

// Sessions in the form in which the device stores them and the server sends them. The two differ in one name.

/** Throws when a required part of the session is missing. */
export function readSession(value: unknown, expiry: 'access_expires_at' | 'expires_at'): AuthSession {
  const session = asObject(value);
  // The caller names the field that holds the access expiry. A session from `writeSession` must be
  // read with `access_expires_at`, or its expiry is not found.
  return {
    accessToken: required(session, 'access_token', 'text'),
    accessExpiresAt: timeOf(session[expiry]),
    refreshToken: textOf(session.refresh_token),
    refreshExpiresAt: timeOf(session.refresh_expires_at),
    opener: textOf(session.opener),
    user: readUser(objectOf(session.user)),
    tenant: readTenant(objectOf(session.tenant)),
    device: readDevice(objectOf(session.device)),
  };
}

/**
 * The result is meant for `JSON.stringify`, which drops undefined fields, so an optional value
 * that is unset comes back as absent. The tenant goes in unchanged because its names are the same
 * in both forms; a tenant field with a different JSON name would need a writer.
 */
export function writeSession(session: AuthSession): JsonObject {
  return {
    access_token: session.accessToken,
    access_expires_at: isoText(session.accessExpiresAt),
    refresh_token: session.refreshToken,
    refresh_expires_at: isoText(session.refreshExpiresAt),
    opener: session.opener,
    user: writeUser(session.user),
    tenant: session.tenant,
    device: writeDevice(session.device),
  };
}

/**
 * Flags differ in what a missing value means. `is_owner`, `two_factor_enabled` and
 * `password_change_required` hold only for an exact `true`, `has_password` holds unless it is
 * exactly `false`, and `has_pin` stays undefined. `status_targets` keeps a missing list apart from
 * an empty one, since undefined allows all statuses and `[]` none.
 */
export function readUser(user: JsonObject): SessionUser {
  return {
    id: required(user, 'id', 'text'),
    name: textOf(user.name) ?? '',
    phone: textOf(user.phone),
    locale: textOf(user.locale),
    isOwner: user.is_owner === true,
    roles: texts(user.roles),
    permissions: new Set(texts(user.permissions)),
    permissionsVersion: wholeOf(user.permissions_version),
    highestDiscount: numberOf(user.max_discount_percent),
    statusTargets: Array.isArray(user.status_targets) ? texts(user.status_targets) : undefined,
    credentialsVersion: wholeOf(user.credentials_version),
    branchIds: texts(user.branch_ids),
    branchScope: texts(user.branch_scope),
    twoFactorEnabled: user.two_factor_enabled === true,
    hasPassword: user.has_password !== false,
    hasPin: typeof user.has_pin === 'boolean' ? user.has_pin : undefined,
    passwordChangeRequired: user.password_change_required === true,
  };
}

/**
 * The permissions must become an array, as `JSON.stringify` turns a Set into `{}`. Sorting the
 * copy makes equal sets give equal text, whatever order they were filled in.
 */
export function writeUser(user: SessionUser): JsonObject {
  return {
    id: user.id,
    name: user.name,
    phone: user.phone,
    locale: user.locale,
    is_owner: user.isOwner,
    roles: user.roles,
    permissions: [...user.permissions].sort(),
    permissions_version: user.permissionsVersion,
    max_discount_percent: user.highestDiscount,
    status_targets: user.statusTargets,
    credentials_version: user.credentialsVersion,
    branch_ids: user.branchIds,
    branch_scope: user.branchScope,
    two_factor_enabled: user.twoFactorEnabled,
    has_password: user.hasPassword,
    has_pin: user.hasPin,
    password_change_required: user.passwordChangeRequired,
  };
}

export function readTenant(tenant: JsonObject): SessionTenant {
  return {
    id: required(tenant, 'id', 'text'),
    name: textOf(tenant.name) ?? '',
    slug: textOf(tenant.slug),
    currency: textOf(tenant.currency),
    locale: textOf(tenant.locale),
    timezone: textOf(tenant.timezone),
  };
}

export function readDevice(device: JsonObject): SessionDevice {
  return {
    id: required(device, 'id', 'text'),
    deviceCode: textOf(device.device_code),
    name: textOf(device.name),
  };
}

export function writeDevice({ id, deviceCode, name }: SessionDevice): JsonObject {
  return { id, device_code: deviceCode, name };
}

/**
 * Anything but an array gives an empty list, and entries are converted rather than checked: `['a',
 * 7]` becomes `['a', '7']`.
 */
function texts(value: unknown): string[] {
  return Array.isArray(value) ? value.map(String) : [];
}
