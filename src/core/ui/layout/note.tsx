import type { ReactNode } from 'react';
import { ownWords } from '../own-words.tsx';
import styles from './note.module.css';

interface NoteProps {
  /** Line breaks are kept. */
  children: ReactNode;
  /** The meaning, if it is more than an explanation. */
  tone?: 'danger' | 'warning' | 'success';
  /** `m` is the size of the surrounding text. */
  size?: 's' | 'm';
  /** For the field that it is about. */
  id?: string;
  testId?: string;
}

/**
 * A short explanation or warning, less prominent than what it is about. For messages that must be noticed, use a `Banner`.
 *
 *     <Note>{t(texts.onlyOnThisDevice)}</Note>
 *     <Note tone="danger" size="m">{t(texts.changesAreLost)}</Note>
 */
export function Note({ children, tone, size = 's', id, testId }: NoteProps) {
  return (
    <p id={id} className={`${styles.note} ${styles[size]} ${tone ? styles[tone] : ''}`} data-testid={testId}>
      {ownWords(children)}
    </p>
  );
}
