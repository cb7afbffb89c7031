import { isolate } from '#core/l10n/isolate.ts';
import { UnsyncedMark } from '#core/ui/list/unsynced-mark.tsx';
import type { QuoteSummary } from '../data/read/quote-summary.ts';
import styles from './quote-number.module.css';

/** The number of a quote, with a mark if it is not with the server yet. */
export function QuoteNumber({ quote: { number, localDirty } }: { quote: QuoteSummary }) {
  return (
    <span className={styles.number}>
      {isolate(number)}
      {localDirty && <UnsyncedMark />}
    </span>
  );
}
