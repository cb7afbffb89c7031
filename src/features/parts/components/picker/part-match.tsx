/*
 * Draws one found part as a single button that hands the part back through `onPick`. Both the
 * finder's suggestions and the deactivated parts offered when nothing was found use it, so what a
 * pick leads to is up to the caller.
 */
import { mdiPlus } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Icon } from '#core/ui/icon.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { availableQty } from '../../data/stock/stock-level.ts';
import { InactiveBadge } from '../part-name.tsx';
import styles from './part-match.module.css';
import { inStock } from './texts.ts';

interface PartMatchProps {
  part: PartSummary;
  /**
   * Gets the whole part, not its id, so that the caller can read `trackStock` or activate the part
   * without looking it up again.
   */
  onPick: (part: PartSummary) => unknown;
  testId: string;
}

/** A part in the suggestions, with its stock. */
export function PartMatch({ part, onPick, testId }: PartMatchProps) {
  const t = useText();
  const format = useFormats();
  // Worked out for each part, but shown only if its stock is counted. Zero or less keeps the
  // quantity visible and adds the `gone` style.
  const available = availableQty(part);
  return (
    <button type="button" className={styles.match} onClick={() => onPick(part)} data-testid={testId}>
      <span className={styles.words}>
        <UserText>{part.name}</UserText>
        {!part.isActive && <InactiveBadge />}
        {part.sku && (
          <bdi dir="ltr" className={styles.sku}>
            {part.sku}
          </bdi>
        )}
      </span>
      {part.trackStock && (
        <span className={available > 0 ? styles.stock : `${styles.stock} ${styles.gone}`}>
          {t(inStock, { quantity: format.quantity(available) })}
        </span>
      )}
      <Icon path={mdiPlus} />
    </button>
  );
}
