// The screens and components that other features show, and the paths to them.

export { DeviceRow } from './components/device-row.tsx';
export { revokeDevice } from './components/revoke-dialog.tsx';
