import type { Viewer } from '#core/shop/viewer.ts';
import { type Member, may } from './member.ts';

/** A member as the `Viewer` that the app's own queries ask for. */
export function viewerOf(member: Member): Viewer {
  const seesRepairs = may(member, 'cases.view_all')
    ? 'all'
    : may(member, 'cases.view_assigned')
      ? 'own'
      : 'none';
  return {
    tenantId: member.tenantId,
    userId: member.userId,
    branchIds: member.branchIds,
    seesRepairs,
    seesCosts: may(member, 'parts.view_buy_price'),
    seesSellers: may(member, 'used_devices.manage'),
  };
}
