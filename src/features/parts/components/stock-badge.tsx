import { reservedCount } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { PartSummary } from '../data/catalogue/part-summary.ts';
import { availableQty, stockLevelOf } from '../data/stock/stock-level.ts';
import styles from './stock-badge.module.css';
import { stockLevelLabels } from './stock-level-badge.tsx';

const notTracked = text('Stock non suivi', 'Stock not tracked', 'مخزون غير متتبَّع');

interface StockBadgeProps {
  part: PartSummary;
  /** Everything in one line, if there is room. */
  compact?: boolean;
  /** False if the page already shows the reserved pieces elsewhere. */
  showsReserved?: boolean;
}

/** How many pieces are available, with a bar that shows how low the stock is. */
export function StockBadge({ part, compact = false, showsReserved = true }: StockBadgeProps) {
  const t = useText();
  const format = useFormats();
  const level = stockLevelOf(part);
  if (!level) {
    return (
      <span className={styles.small} data-testid={`part-untracked-${part.id}`}>
        {t(notTracked)}
      </span>
    );
  }
  const available = availableQty(part);
  const { reservedQtyCache: reserved } = part;
  return (
    <span
      role="img"
      aria-label={`${format.quantity(available)} · ${t(stockLevelLabels[level])}`}
      className={`${styles.badge} ${compact ? styles.compact : ''} ${styles[level]}`}
    >
      <span className={styles.quantity}>{format.quantity(available)}</span>
      <span className={styles.bar}>
        <span className={styles.fill} style={{ inlineSize: `${100 * fillOf(part)}%` }} />
      </span>
      {showsReserved && reserved > 0 && (
        <span className={styles.small}>{t(reservedCount, { count: reserved })}</span>
      )}
    </span>
  );
}

/** How full the bar is. Twice the alert threshold fills it. */
function fillOf(part: PartSummary): number {
  const available = Math.max(0, availableQty(part));
  const plenty = part.alertThreshold > 0 ? 2 * part.alertThreshold : Math.max(1, available);
  return Math.min(1, available / plenty);
}
