import { withoutMarks } from '#core/l10n/isolate.ts';
import styles from './quiet.module.css';

/** A formatted number, such as from `format.quantity`. A zero is shown in a weaker colour. */
export function Count({ children }: { children: string }) {
  return <span className={withoutMarks(children) === '0' ? styles.quiet : undefined}>{children}</span>;
}
