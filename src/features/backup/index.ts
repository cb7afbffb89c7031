// The screens and components that other features show, and the paths to them.

export { restoreBackup, restoring } from './components/restore/texts.ts';
export { useRestore } from './components/restore/use-restore.ts';
