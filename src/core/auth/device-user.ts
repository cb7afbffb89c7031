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

export function signedIn(session: AuthSession, now: number, passwordVerifier?: string): DeviceUserChange {
  const { user, tenant, device } = session;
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
    return passwordVerifier ? { ...current, ...cleared, passwordVerifier, pinDisabled: false } : current;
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

/** `changedHere`: the server counts the change too, and must not take it for somebody else's. */
export function newPinVerifier(pinVerifier: string, changedHere = false): DeviceUserChange {
  return newVerifier({ pinVerifier }, changedHere);
}

export function newPasswordVerifier(passwordVerifier: string): DeviceUserChange {
  return newVerifier({ passwordVerifier }, true);
}

function newVerifier(verifier: Partial<DeviceUser>, changedHere: boolean): DeviceUserChange {
  return (record) => {
    if (!record) return undefined;
    const { credentialsVersion } = record;
    const version =
      changedHere && credentialsVersion !== undefined ? credentialsVersion + 1 : credentialsVersion;
    return { ...record, ...cleared, ...verifier, pinDisabled: false, credentialsVersion: version };
  };
}
