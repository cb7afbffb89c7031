import { permissions } from '#core/auth/permissions.ts';
import { type Member, may } from '../member.ts';

/** What devices are told of a member's rights, so that they can let the member in offline with the present ones. */
export function toldRightsOf(member: Member) {
  return {
    user_id: member.userId,
    is_owner: member.isOwner,
    permissions: permissions.filter((right) => may(member, right)).sort(),
    permissions_version: member.permissionsVersion,
    max_discount_percent: member.highestDiscount ?? null,
    status_targets: member.statusTargets ?? null,
    branch_scope: member.branchIds,
    roles: member.role ? [member.role] : null,
  };
}
