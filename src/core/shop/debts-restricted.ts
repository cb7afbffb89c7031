import { setting } from './tenant-settings.ts';

/** Only those with the right for it may let a customer leave without paying all. */
export const debtRestrictedSetting = setting('cases.close_with_debt_restricted', false);
