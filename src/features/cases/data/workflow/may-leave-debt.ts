import { currentPermissionsProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import { debtRestrictedSetting } from '#core/shop/debts-restricted.ts';

/** Whether the signed-in member may hand devices over before the repair is fully paid. */
export const mayLeaveDebtProvider = service(
  'mayLeaveDebt',
  (ref) =>
    !ref.watch(debtRestrictedSetting) || ref.watch(currentPermissionsProvider).has('cases.close_with_debt'),
);
