/*
 * Shows one line with the number of parts, the value of the stock and how many parts are low or
 * out. The figures come from `stockSummaryProvider` and the right to see the cost value from the
 * viewer, so the component needs no props and takes nothing from the list's filter.
 */
import { partCount } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { stockLevelLabels } from '../../components/stock-level-badge.tsx';
import { stockSummaryProvider } from '../../data/stock/stock-summary.ts';
import styles from './stock-summary-line.module.css';
import { costValue, saleValue, stockSummary } from './texts.ts';

/** The value of the whole stock, whatever the filter. */
export function StockSummaryLine() {
  const t = useText();
  const format = useFormats();
  const summary = useWatch(stockSummaryProvider).data;
  // While there is no viewer this is undefined, so the cost value stays hidden until the right to
  // see it is known.
  const seesCosts = useWatch(viewerProvider)?.seesCosts;
  // Nothing is drawn before the summary has loaded, nor for a catalogue without parts.
  if (!summary || summary.partCount === 0) return null;
  // Each count is shown only above zero: with 0 low and 2 out, only the second one appears.
  const { lowCount, outCount } = summary;
  return (
    <section className={styles.line} aria-label={t(stockSummary)} data-testid="parts-summary">
      <span>{t(partCount, { count: summary.partCount })}</span>
      {seesCosts && (
        <span>
          {t(costValue)} <b>{format.money(summary.costValue)}</b>
        </span>
      )}
      <span>
        {t(saleValue)} <b>{format.money(summary.saleValue)}</b>
      </span>
      {lowCount > 0 && (
        <b className={styles.low}>
          {t(stockLevelLabels.low)} {format.quantity(lowCount)}
        </b>
      )}
      {outCount > 0 && (
        <b className={styles.out}>
          {t(stockLevelLabels.out)} {format.quantity(outCount)}
        </b>
      )}
    </section>
  );
}
