import { setting } from './tenant-settings.ts';

/** Whether a member needs a permission to hand over a repair that is not fully paid. */
export const debtRestrictedSetting = setting('cases.close_with_debt_restricted', false);
