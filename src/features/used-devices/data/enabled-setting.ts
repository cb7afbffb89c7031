import { setting } from '#core/shop/tenant-settings.ts';

/** Whether the shop buys used devices from private persons. */
export const usedDevicesEnabledSetting = setting('used_devices.enabled', false);
