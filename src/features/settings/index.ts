// What other features may use of this one.

export { SettingsFrame } from './components/settings-frame.tsx';
export { SettingsPage } from './components/settings-page.tsx';
export { importExportPath, importWizardPath, printersPath } from './paths.ts';
