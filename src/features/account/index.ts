// What other features may use of this one.

export { DeviceRow } from './components/device-row.tsx';
export { revokeDevice } from './components/revoke-dialog.tsx';
export { type DeviceSession, devicesApiProvider } from './data/devices-api.ts';
