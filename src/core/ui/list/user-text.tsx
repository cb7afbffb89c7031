import { languageOf } from '#core/l10n/language-of.ts';
import { WholeCodes } from '../whole-codes.tsx';
import styles from './user-text.module.css';

/**
 * A text that somebody typed, in any language. It is aligned like the text around it, but runs in its own direction, so that a
 * French name in an Arabic list is cut off at its end.
 */
export function UserText({ children, lines = 1 }: { children: string; lines?: 1 | 2 }) {
  return (
    <span dir="auto" lang={languageOf(children)} className={lines === 1 ? styles.line : styles.lines}>
      {lines === 1 ? children : <WholeCodes>{children}</WholeCodes>}
    </span>
  );
}
