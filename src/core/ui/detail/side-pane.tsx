import { mdiClose } from '@mdi/js';
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { close } from '#core/l10n/messages.ts';
import { IconButton } from '../actions/icon-button.tsx';
import styles from './side-pane.module.css';

interface SidePaneProps {
  title: string;
  onClose: () => void;
  /** Buttons beside the title. */
  actions?: ReactNode;
  children: ReactNode;
  testId?: string;
  closeTestId?: string;
}

/**
 * A record next to its list, if there is room. Use it for the `detail` of a `ListPage`.
 *
 *     detail={({ id }) => <SidePane title={t(quickView)} onClose={() => setViewed(undefined)}>…</SidePane>}
 */
export function SidePane({ title, onClose, actions, children, testId, closeTestId }: SidePaneProps) {
  const t = useText();
  return (
    <section className={styles.pane} aria-label={title} data-testid={testId}>
      <header className={styles.bar}>
        <h2 className={styles.title}>{title}</h2>
        {actions}
        <IconButton label={t(close)} icon={mdiClose} size="m" onPress={onClose} testId={closeTestId} />
      </header>
      {children}
    </section>
  );
}
