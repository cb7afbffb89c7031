// What other features may use of this one.

export { restoreBackup, restoring } from './components/restore/texts.ts';
export { useRestore } from './components/restore/use-restore.ts';
