// The screens and components that other features show, and the paths to them.

export { SettingsFrame } from './components/settings-frame.tsx';
export { SettingsPage } from './components/settings-page.tsx';
export { importExportPath, importWizardPath, printersPath } from './paths.ts';
