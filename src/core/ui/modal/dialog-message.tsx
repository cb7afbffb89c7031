import { Dialog } from '@base-ui/react/dialog';
import type { ReactNode } from 'react';
import styles from './dialog-message.module.css';

/**
 * What screen readers say right after the title of a dialog: what the question is about, or the money to give back. A dialog
 * has one.
 *
 *     <DialogMessage>{t(voidExplained)}</DialogMessage>
 */
export function DialogMessage({ children }: { children: ReactNode }) {
  return <Dialog.Description render={<div className={styles.message} />}>{children}</Dialog.Description>;
}
