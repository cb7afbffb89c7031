import { mdiCloudOffOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { Tooltip } from '#core/ui/feedback/tooltip.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import type { PartSummary } from '../data/catalogue/part-summary.ts';
import { inactive, notSynced } from '../texts.ts';
import styles from './part-name.module.css';

/** What a part is called, and what sets it apart: not sold any more, not sent to the server yet. */
export function PartName({ part }: { part: PartSummary }) {
  const t = useText();
  return (
    <span className={styles.name}>
      <UserText>{part.name}</UserText>
      {!part.isActive && <InactiveBadge />}
      {part.localDirty && (
        <Tooltip text={t(notSynced)}>
          <span className={styles.waiting}>
            <Icon path={mdiCloudOffOutline} size={16} />
            <VisuallyHidden>{t(notSynced)}</VisuallyHidden>
          </span>
        </Tooltip>
      )}
    </span>
  );
}

export function InactiveBadge({ testId }: { testId?: string }) {
  const t = useText();
  return <StatusBadge tone="pending" label={t(inactive)} size="s" testId={testId} />;
}
