import type { ReactNode } from 'react';
import { ownWords } from '../own-words.tsx';
import styles from './note.module.css';

interface NoteProps {
  /** Line breaks are kept. */
  children: ReactNode;
  /** What it means, where it is more than an explanation. */
  tone?: 'danger' | 'warning' | 'success';
  /** `m` is as large as the text around it. */
  size?: 's' | 'm';
  testId?: string;
}

/**
 * A few words that explain or warn, quieter than what they are about. What interrupts is a `Banner`.
 *
 *     <Note>{t(texts.onlyOnThisDevice)}</Note>
 *     <Note tone="danger" size="m">{t(texts.changesAreLost)}</Note>
 */
export function Note({ children, tone, size = 's', testId }: NoteProps) {
  return (
    <p className={`${styles.note} ${styles[size]} ${tone ? styles[tone] : ''}`} data-testid={testId}>
      {ownWords(children)}
    </p>
  );
}
