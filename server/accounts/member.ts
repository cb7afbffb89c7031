import type { Permission } from '#core/auth/permissions.ts';
import type { CaseStatus } from '#core/codes/cases.ts';
import { Refusal } from '../http/refusal.ts';

/** Who makes a request, according to their session. */
export interface Member {
  readonly tenantId: string;
  readonly userId: string;
  readonly deviceId: string;
  /**
   * The id that the device uses for itself in its rows. Differs from `deviceId` where a second shop knows the device
   * too.
   */
  readonly ownDeviceId?: string;
  readonly isOwner: boolean;
  readonly permissions: ReadonlySet<Permission>;
  readonly permissionsVersion: number;
  /** The highest discount that they may give, in percent. Undefined means no limit. */
  readonly highestDiscount?: number | undefined;
  /** The statuses that they may move a repair to. Undefined means any. */
  readonly statusTargets?: readonly CaseStatus[] | undefined;
  /** The name of their role in the shop's data. */
  readonly role?: string;
  /** The branches whose rows they get. An empty list means all branches. */
  readonly branchIds: readonly string[];
  /** The branch that they usually work in. */
  readonly usualBranchId?: string | null;
  /** Other members who have signed in on this device, and whose rows it keeps. */
  readonly colleagueIds?: readonly string[];
}

export function takingTurns({ userId, colleagueIds = [] }: Member): readonly string[] {
  return [userId, ...colleagueIds];
}

export function may({ isOwner, permissions }: Member, permission: Permission): boolean {
  return isOwner || permissions.has(permission);
}

export function worksIn({ branchIds }: Pick<Member, 'branchIds'>, branchId: string): boolean {
  return branchIds.length === 0 || branchIds.includes(branchId);
}

/**
 * The id under which a member's device appears in rows, whether the device or the server writes them. So its cash
 * register has one id.
 */
export function ownDeviceIdOf({
  deviceId,
  ownDeviceId = deviceId,
}: Pick<Member, 'deviceId' | 'ownDeviceId'>) {
  return ownDeviceId;
}

/** Refuses a member who lacks one of these rights. */
export function requireRights(member: Member, ...needed: readonly Permission[]): void {
  if (!needed.every((permission) => may(member, permission))) throw new Refusal(403, 'forbidden');
}
