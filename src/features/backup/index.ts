// What other features may use of this one.

export { showBackupPasswordDialog } from './components/password/backup-password-dialog.tsx';
