// For the data and screens of other features, and for the server. No screen loads with it.

export { usedDevicesEnabledSetting } from './enabled-setting.ts';
export { findDeviceByCode, readDevicesForSale, statusesForSale } from './stock/for-sale.ts';
export { type UsedDevice, usedDeviceLabel } from './stock/used-device.ts';

// Also used by the server.

export { findByImei } from './buying/imei-findings.ts';
export { isForSale } from './stock/for-sale.ts';
export { isMoveOffered } from './stock/status-moves.ts';
