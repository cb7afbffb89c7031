/*
 * Shows one figure in a card, given either as finished text or as an amount that is formatted
 * here. The content goes out twice: as one sentence for screen readers, and as a visible block
 * that is hidden from them. The sentence is the label of the button if the tile can be pressed,
 * and visually hidden text otherwise, so it is read once in both cases.
 */
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Currency } from '#core/money/currency.ts';
import { Icon } from '../icon.tsx';
import { Card } from '../layout/card.tsx';
import { VisuallyHidden } from '../visually-hidden.tsx';
import { Count } from './count.tsx';
import { FittedLine } from './fitted-line.tsx';
import styles from './metric-tile.module.css';
import { MoneyText, type MoneyTone } from './money-text.tsx';

/**
 * The figure is either `value` or `amount`, and the code tells them apart by whether the key
 * `value` is present. Currency and tone belong to amounts only.
 */
type MetricTileProps = {
  label: string;
  icon?: string;
  caption?: string;
  /** How the figure is calculated. */
  tooltip?: string;
  /** Opens the list behind the figure. */
  onPress?: (() => unknown) | undefined;
  testId?: string;
} & ({ value: string } | { amount: number | null; currency?: Currency; tone?: MoneyTone });

/**
 * A figure on a dashboard or in a summary. Screen readers read it as one sentence.
 *
 *     <MetricTile label={t(texts.collected)} amount={report.collected} icon={mdiCash} />
 *     <MetricTile label={t(texts.payments)} value={format.quantity(report.count)} />
 */
export function MetricTile({ label, icon, caption, tooltip, onPress, testId, ...figure }: MetricTileProps) {
  const format = useFormats();
  // For an amount this string serves only the sentence, as `MoneyText` formats the visible one
  // itself.
  const value = 'value' in figure ? figure.value : format.money(figure.amount, figure.currency);
  // Gives "Repairs in progress: 27, 3 of them overdue". Without a caption the filter drops the
  // empty part, so no comma is left at the end.
  const words = [`${label}: ${value}`, caption].filter(Boolean).join(', ');
  return (
    <Card testId={testId}>
      <div className={styles.tile} data-tooltip={tooltip}>
        {onPress && (
          <button type="button" className={styles.press} onClick={() => onPress()} aria-label={words} />
        )}
        {!onPress && <VisuallyHidden>{words}</VisuallyHidden>}
        <div className={styles.figure} aria-hidden="true">
          <div className={styles.header}>
            {icon && <Icon path={icon} />}
            <span className={styles.label}>{label}</span>
          </div>
          <FittedLine className={styles.value}>
            {'value' in figure ? <Count>{value}</Count> : <MoneyText {...figure} />}
          </FittedLine>
          {caption && (
            <p className={styles.caption} data-testid="kpi-tile.caption">
              {caption}
            </p>
          )}
        </div>
      </div>
    </Card>
  );
}
