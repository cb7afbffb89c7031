import { useText } from '#core/l10n/language.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { UnsyncedMark } from '#core/ui/list/unsynced-mark.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { SampleBadge } from '#features/cases/index.ts';
import type { PartSummary } from '../data/catalogue/part-summary.ts';
import { inactive } from '../texts.ts';
import styles from './part-name.module.css';

/** A part's name, with marks if it is no longer sold, a sample, or not with the server yet. */
export function PartName({ part }: { part: PartSummary }) {
  return (
    <span className={styles.name}>
      <UserText>{part.name}</UserText>
      {!part.isActive && <InactiveBadge />}
      {part.isSample && <SampleBadge testId={`part-sample-${part.id}`} />}
      {part.localDirty && <UnsyncedMark />}
    </span>
  );
}

export function InactiveBadge({ testId }: { testId?: string }) {
  const t = useText();
  return <StatusBadge tone="pending" label={t(inactive)} size="s" testId={testId} />;
}
