import { setting } from './tenant-settings.ts';

/** For how many months the shop keeps the personal data of people who sold it a used device. */
export const sellerRetentionSetting = setting('used_devices.seller_data_retention_months', 36);
