// What other features may use of this one.

export { SettingsFrame } from './parts/settings-frame.tsx';
export { SettingsPage } from './parts/settings-page.tsx';
export { importExportPath, printersPath } from './paths.ts';
