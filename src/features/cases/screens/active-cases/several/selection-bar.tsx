import { mdiSwapHorizontal } from '@mdi/js';
import { repairsSelected } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { cancel } from '#core/l10n/messages.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { changeStatus } from '../../../texts.ts';
import styles from './selection-bar.module.css';

interface SelectionBarProps {
  count: number;
  onMove: () => unknown;
  onCancel: () => void;
}

/** The bar that shows how many repairs are selected, and moves them. */
export function SelectionBar({ count, onMove, onCancel }: SelectionBarProps) {
  const t = useText();
  return (
    <div className={styles.bar} data-testid="cases-bulk-bar">
      <p className={styles.count} role="status">
        {t(repairsSelected, { count })}
      </p>
      <IntentButton
        label={t(cancel)}
        intent="neutral"
        variant="outline"
        size="m"
        onPress={onCancel}
        testId="cases-bulk-cancel"
      />
      <IntentButton
        label={t(changeStatus)}
        icon={mdiSwapHorizontal}
        size="m"
        {...(count > 0 && { onPress: onMove })}
        testId="cases-bulk-status"
      />
    </div>
  );
}
