// What other features may use of this one.

export { usedDevicesEnabledSetting } from './data/enabled-setting.ts';
export { findDeviceByCode, isForSale, listDevicesForSale, statusesForSale } from './data/stock/for-sale.ts';
export { type UsedDevice, usedDeviceLabel } from './data/stock/used-device.ts';
export { usedDevicePath } from './paths.ts';
