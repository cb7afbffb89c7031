import { useText } from '#core/l10n/language.ts';
import { showMore as showMoreLabel, shownOf } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import styles from './rest.module.css';
import type { ShownRows } from './use-portion.ts';

interface RestProps {
  of: Pick<ShownRows<unknown>, 'data' | 'count' | 'showMore'>;
  /** Of the button. */
  testId?: string | undefined;
}

/**
 * Says below rows that there are others, "50 sur 312", and shows them on request. Nothing if all are there.
 *
 *     {movements.data?.map((movement) => <SectionRow … />)}
 *     <Rest of={movements} />
 */
export function Rest({ of: { data, count = 0, showMore }, testId }: RestProps) {
  const t = useText();
  const format = useFormats();
  if (!data || !showMore || data.length >= count) return null;
  return (
    <div className={styles.rest}>
      <span role="status">
        {t(shownOf, { shown: format.quantity(data.length), total: format.quantity(count) })}
      </span>
      <IntentButton label={t(showMoreLabel)} variant="outline" size="m" onPress={showMore} testId={testId} />
    </div>
  );
}
