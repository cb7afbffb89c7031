import type { AuthSession, SessionDevice, SessionTenant, SessionUser } from './session.ts';

/** A member who has signed in on this device, with what lets them in again without the server. */
export interface DeviceUser {
  readonly user: SessionUser;
  readonly tenantId: string;
  readonly lastUsedAt: number;
  readonly tenant?: SessionTenant | undefined;
  /** Gone after the shop revoked the device: no sign-in without the server then. */
  readonly device?: SessionDevice | undefined;
  readonly pinVerifier?: string | undefined;
  readonly passwordVerifier?: string | undefined;
  /** Wrong PINs in a row. */
  readonly pinFailures: number;
  readonly lockedUntil?: number | undefined;
  /** Too many wrong PINs: only a password turns it on again. */
  readonly pinDisabled: boolean;
  readonly biometricEnabled: boolean;
  readonly autoLockMinutes?: number | undefined;
  /** The member's credentials as they were when the verifiers were made. */
  readonly credentialsVersion?: number | undefined;
}

/** A change of one member's record. Answering nothing leaves everything as it was. */
export type DeviceUserChange = (record: DeviceUser | undefined) => DeviceUser | undefined;

const cleared = { pinFailures: 0, lockedUntil: undefined };

/** What a sign-in showed of the member. */
interface Proof {
  readonly passwordVerifier?: string | undefined;
  readonly pinVerifier?: string | undefined;
  /** The server has let them in just now, whichever way. */
  readonly byServer?: boolean;
}

export function signedIn(
  session: AuthSession,
  now: number,
  { passwordVerifier, pinVerifier, byServer = false }: Proof = {},
): DeviceUserChange {
  const { user, tenant, device } = session;
  // Who has no password shows by a code that they may use their PIN again.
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

/** A password or PIN that was changed elsewhere stops working here. */
export function withCredentialsVersion(record: DeviceUser, version: number | undefined): DeviceUser {
  const known = record.credentialsVersion;
  if (version === undefined || (known !== undefined && known >= version)) return record;
  const current = { ...record, credentialsVersion: version };
  return known === undefined ? current : withoutSecrets(current);
}

/** Nothing that the member knows lets them in without the server any more. */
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

/** The server refuses the PIN for a while, or for good. */
export function serverLock(until: number | undefined): DeviceUserChange {
  return (record) =>
    record && (until === undefined ? { ...record, pinDisabled: true } : { ...record, lockedUntil: until });
}

/** A secret that was changed on this device. The server counts that, and says as which version unless it is an older one. */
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

/** The version that a member's secrets have after a change of theirs; the change must not pass for somebody else's. */
export function versionAfter(known: number | undefined, { version }: ChangedHere): number | undefined {
  return version ?? (known === undefined ? undefined : known + 1);
}
