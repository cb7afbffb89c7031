/*
 * Turns a member's record on this device into JSON and back. Reading insists on the user and the
 * shop's id, and fills in or leaves undefined what else is absent.
 */
import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { isoText, textOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import type { DeviceUser } from './device-user.ts';
import { readDevice, readTenant, readUser, writeDevice, writeUser } from './session-json.ts';

/**
 * A record without a time counts as used at 0, so deviceUsersOf puts it last. Without a
 * credentials version, the next one that arrives is adopted and the verifiers stay.
 */
export function readDeviceUser(value: unknown): DeviceUser {
  const record = asObject(value);
  return {
    user: readUser(required(record, 'user', 'object')),
    tenantId: required(record, 'tenant_id', 'text'),
    lastUsedAt: timeOf(record.last_used_at) ?? 0,
    tenant: isJsonObject(record.tenant) ? readTenant(record.tenant) : undefined,
    device: isJsonObject(record.device) ? readDevice(record.device) : undefined,
    pinVerifier: textOf(record.pin_verifier),
    passwordVerifier: textOf(record.password_verifier),
    pinFailures: wholeOf(record.pin_failures) ?? 0,
    lockedUntil: timeOf(record.locked_until),
    pinDisabled: record.pin_disabled === true,
    biometricEnabled: record.biometric_enabled === true,
    autoLockMinutes: wholeOf(record.auto_lock_minutes),
    credentialsVersion: wholeOf(record.credentials_version),
  };
}

/**
 * The keys have to match those in readDeviceUser. An optional field that is left out of either
 * function still compiles, but its value is lost once the record is stored and read again.
 */
export function writeDeviceUser(record: DeviceUser): JsonObject {
  return {
    user: writeUser(record.user),
    tenant_id: record.tenantId,
    last_used_at: isoText(record.lastUsedAt),
    tenant: record.tenant ?? null,
    device: record.device ? writeDevice(record.device) : null,
    pin_verifier: record.pinVerifier ?? null,
    password_verifier: record.passwordVerifier ?? null,
    pin_failures: record.pinFailures,
    locked_until: isoText(record.lockedUntil),
    pin_disabled: record.pinDisabled,
    biometric_enabled: record.biometricEnabled,
    auto_lock_minutes: record.autoLockMinutes ?? null,
    credentials_version: record.credentialsVersion ?? null,
  };
}
