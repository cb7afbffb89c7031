import type { AuthSession, SessionDevice, SessionTenant, SessionUser } from './session.ts';

/** A member who has signed in on this device, with what is needed to sign them in again offline. */
export interface DeviceUser {
  readonly user: SessionUser;
  readonly tenantId: string;
  readonly lastUsedAt: number;
  readonly tenant?: SessionTenant | undefined;
  /** Removed when the shop revokes the device, which ends offline sign-ins. */
  readonly device?: SessionDevice | undefined;
  readonly pinVerifier?: string | undefined;
  readonly passwordVerifier?: string | undefined;
  /** Wrong PINs in a row. */
  readonly pinFailures: number;
  readonly lockedUntil?: number | undefined;
  /** Set after too many wrong PINs. Signing in with the password clears it. */
  readonly pinDisabled: boolean;
  readonly biometricEnabled: boolean;
  readonly autoLockMinutes?: number | undefined;
  /** The version of the member's credentials that the verifiers belong to. */
  readonly credentialsVersion?: number | undefined;
}

/** Changes one member's record. Returning undefined leaves it as it was. */
export type DeviceUserChange = (record: DeviceUser | undefined) => DeviceUser | undefined;

/**
 * Whether a member is asked for their password first, because they have no PIN that works here. Only the server can check the
 * PIN of somebody who has never used it on this device, so the signed-in member types their password then, too.
 */
export function typesPassword({ user, pinVerifier, pinDisabled }: DeviceUser, isSignedIn: boolean): boolean {
  if (!user.hasPassword) return false;
  return pinDisabled || (!pinVerifier && (isSignedIn || user.hasPin === false));
}

/** Whether the member can open the locked app without typing their password. */
export function canUnlock(member: DeviceUser | undefined): boolean {
  return Boolean((member?.pinVerifier && !member.pinDisabled) || member?.biometricEnabled);
}

const cleared = { pinFailures: 0, lockedUntil: undefined };

/** What a sign-in proved. */
interface Proof {
  readonly passwordVerifier?: string | undefined;
  readonly pinVerifier?: string | undefined;
  /** The server has just let the member in, in whatever way. */
  readonly byServer?: boolean;
}

export function signedIn(
  session: AuthSession,
  now: number,
  { passwordVerifier, pinVerifier, byServer = false }: Proof = {},
): DeviceUserChange {
  const { user, tenant, device } = session;
  // A correct password or PIN clears earlier failures. For a member without a password, a code sent by SMS does.
  const isProven = passwordVerifier ?? pinVerifier ?? (byServer && !user.hasPassword);
  return (record) => {
    const known = record ?? {
      tenantId: tenant.id,
      pinFailures: 0,
      pinDisabled: false,
      biometricEnabled: false,
    };
    const current = withCredentialsVersion(
      { ...known, user, tenant, device, lastUsedAt: now },
      user.credentialsVersion,
    );
    return {
      ...current,
      ...(passwordVerifier && { passwordVerifier }),
      ...(pinVerifier && { pinVerifier }),
      ...(isProven && { ...cleared, pinDisabled: false }),
    };
  };
}

/** Forgets the password and PIN of a member who has changed one of them elsewhere. */
export function withCredentialsVersion(record: DeviceUser, version: number | undefined): DeviceUser {
  const known = record.credentialsVersion;
  if (version === undefined || (known !== undefined && known >= version)) return record;
  const current = { ...record, credentialsVersion: version };
  return known === undefined ? current : withoutSecrets(current);
}

/** Forgets the member's password and PIN: after that, only the server can sign them in. */
export function withoutSecrets(record: DeviceUser): DeviceUser {
  const { pinVerifier, passwordVerifier } = record;
  if (pinVerifier === undefined && passwordVerifier === undefined) return record;
  return { ...record, pinVerifier: undefined, passwordVerifier: undefined };
}

export function pinAccepted(now: number): DeviceUserChange {
  return (record) => record && { ...record, ...cleared, lastUsedAt: now };
}

export function pinRefused(pinFailures: number, lockedUntil: number | undefined): DeviceUserChange {
  return (record) => record && { ...record, pinFailures, lockedUntil: lockedUntil ?? record.lockedUntil };
}

export const pinTurnedOff: DeviceUserChange = (record) =>
  record && { ...record, ...cleared, pinDisabled: true };

export const offlinePasswordAccepted: DeviceUserChange = (record) =>
  record && { ...record, ...cleared, pinDisabled: false };

/** The server blocks the PIN for a while, or for good when it names no time. */
export function serverLock(until: number | undefined): DeviceUserChange {
  return (record) =>
    record && (until === undefined ? { ...record, pinDisabled: true } : { ...record, lockedUntil: until });
}

/** A password or PIN that was changed on this device. `version` is the new one of the credentials, if the server names it. */
export interface ChangedHere {
  readonly version: number | undefined;
}

export function secretChanged(
  verifier: Pick<DeviceUser, 'pinVerifier' | 'passwordVerifier'>,
  changed: ChangedHere,
): DeviceUserChange {
  return (record) =>
    record && {
      ...record,
      ...cleared,
      ...verifier,
      pinDisabled: false,
      credentialsVersion: versionAfter(record.credentialsVersion, changed),
    };
}

/**
 * The credentials' version after a change on this device. Without it, the next sync would report the change as made elsewhere.
 */
export function versionAfter(known: number | undefined, { version }: ChangedHere): number | undefined {
  return version ?? (known === undefined ? undefined : known + 1);
}
