/*
 * Puts a repair's reference on one line, with a flag before it and a cloud icon or a sample label
 * after it. The marks depend on separate fields of the repair, so they can all show at once.
 */
import { mdiCloudOffOutline, mdiFlag } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { Icon } from '#core/ui/icon.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import { type CaseSummary, caseDisplayReference } from '../data/case-summary.ts';
import { createdOffline, sample, urgent } from '../texts.ts';
import styles from './case-reference.module.css';

/** What a repair is called at the counter, with what sets it apart: urgent, not sent yet, only an example. */
export function CaseReference({ repair }: { repair: CaseSummary }) {
  const t = useText();
  // The icons have hidden texts for screen readers. The `bdi` keeps the reference left to right,
  // since a right-to-left language around it could otherwise reorder its parts.
  return (
    <span className={styles.reference}>
      {repair.priority === 'urgent' && (
        <span className={styles.urgent}>
          <Icon path={mdiFlag} size={16} />
          <VisuallyHidden>{t(urgent)}</VisuallyHidden>
        </span>
      )}
      <bdi dir="ltr">{caseDisplayReference(repair)}</bdi>
      {repair.dirty && (
        <span className={styles.waiting}>
          <Icon path={mdiCloudOffOutline} size={14} />
          <VisuallyHidden>{t(createdOffline)}</VisuallyHidden>
        </span>
      )}
      {repair.demo && (
        <span className={styles.sample} data-testid={`case-sample-${repair.id}`}>
          {t(sample)}
        </span>
      )}
    </span>
  );
}
