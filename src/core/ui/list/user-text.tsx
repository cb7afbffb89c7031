import { WholeCodes } from '../whole-codes.tsx';
import styles from './user-text.module.css';

/**
 * Text that people typed, in whatever language. It stands where the text around it stands, but runs in its own
 * direction: a French name in an Arabic list is cut at its end, not at its beginning.
 */
export function UserText({ children, lines = 1 }: { children: string; lines?: 1 | 2 }) {
  return (
    <span dir="auto" className={lines === 1 ? styles.line : styles.lines}>
      {lines === 1 ? children : <WholeCodes>{children}</WholeCodes>}
    </span>
  );
}
