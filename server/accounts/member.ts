import type { Permission } from '#core/auth/permissions.ts';
import type { CaseStatus } from '#core/codes/cases.ts';
import { Refusal } from '../http/refusal.ts';

/** Who makes a request, as their session tells. */
export interface Member {
  readonly tenantId: string;
  readonly userId: string;
  readonly deviceId: string;
  /** What the device calls itself in the rows that it makes, where a second shop knows it by another id. */
  readonly ownDeviceId?: string;
  readonly isOwner: boolean;
  readonly permissions: ReadonlySet<Permission>;
  readonly permissionsVersion: number;
  /** The highest discount that they may give, in percent; nothing is no limit. */
  readonly highestDiscount?: number | undefined;
  /** The statuses that they may move a repair to; nothing is any. */
  readonly statusTargets?: readonly CaseStatus[] | undefined;
  /** What their role is called in the shop's data. */
  readonly role?: string;
  /** The branches whose rows they get; none means the whole shop's. */
  readonly branchIds: readonly string[];
  /** Where they begin to work. */
  readonly usualBranchId?: string | null;
  /** Who else keeps rows on the device. */
  readonly colleagueIds?: readonly string[];
}

export function takingTurns({ userId, colleagueIds = [] }: Member): readonly string[] {
  return [userId, ...colleagueIds];
}

export function may({ isOwner, permissions }: Member, permission: Permission): boolean {
  return isOwner || permissions.has(permission);
}

/** The id of a member's device in what it writes, and in what the shop books for it: one register, one id. */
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
