import { withoutMarks } from '#core/l10n/isolate.ts';
import styles from './quiet.module.css';

/** A number as it was written, such as by `format.quantity`. A zero steps back. */
export function Count({ children }: { children: string }) {
  return <span className={withoutMarks(children) === '0' ? styles.quiet : undefined}>{children}</span>;
}
