/*
 * Renders a repair's reference together with its marks, each driven by one field: priority, dirty
 * or demo. The marks are independent, so one repair can carry all three.
 */
import { mdiFlag } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { Icon } from '#core/ui/icon.tsx';
import { UnsyncedMark } from '#core/ui/list/unsynced-mark.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import { type CaseSummary, caseDisplayReference } from '../data/case-summary.ts';
import { createdOffline, urgent } from '../texts.ts';
import styles from './case-reference.module.css';
import { SampleBadge } from './sample-badge.tsx';

/** A repair's reference with marks for what sets it apart: urgent, not sent yet, or part of the sample. */
export function CaseReference({ repair }: { repair: CaseSummary }) {
  const t = useText();
  // The flag is only a picture, so the hidden word carries its meaning to screen readers. The bdi
  // keeps the code left to right inside Arabic text.
  return (
    <span className={styles.reference}>
      <span className={styles.code}>
        {repair.priority === 'urgent' && (
          <span className={styles.urgent}>
            <Icon path={mdiFlag} size={16} />
            <VisuallyHidden>{t(urgent)}</VisuallyHidden>
          </span>
        )}
        <bdi dir="ltr">{caseDisplayReference(repair)}</bdi>
      </span>
      {repair.dirty && <UnsyncedMark words={createdOffline} />}
      {repair.demo && <SampleBadge testId={`case-sample-${repair.id}`} />}
    </span>
  );
}
