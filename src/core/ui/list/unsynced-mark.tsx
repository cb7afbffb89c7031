/*
 * Shows a small cloud icon whose words appear in a tooltip and again as hidden text for screen
 * readers. Both come from the same prop, so other words replace the two together.
 */
import { mdiCloudOffOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { notSynced } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { Tooltip } from '../feedback/tooltip.tsx';
import { Icon } from '../icon.tsx';
import { VisuallyHidden } from '../visually-hidden.tsx';
import styles from './unsynced-mark.module.css';

/** Marks a record that has not reached the server yet. */
export function UnsyncedMark({ words = notSynced }: { words?: Text }) {
  const t = useText();
  return (
    <Tooltip text={t(words)}>
      <span className={styles.mark}>
        <Icon path={mdiCloudOffOutline} size={16} />
        <VisuallyHidden>{t(words)}</VisuallyHidden>
      </span>
    </Tooltip>
  );
}
