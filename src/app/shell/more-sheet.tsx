/*
 * Lists destinations as rows in a modal and closes it with the row that was pressed. It does not
 * navigate itself: `BottomBar` waits for the result and passes it to `onGo`.
 */
import { mdiChevronRight } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { more } from '#core/l10n/messages.ts';
import { Icon } from '#core/ui/icon.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import type { Destination } from '../routes/destinations.ts';
import styles from './more-sheet.module.css';

/** The destinations that do not fit into a phone's bottom bar. */
export function MoreSheet({ destinations }: { destinations: readonly Destination[] }) {
  const t = useText();
  // The type must match the one that `BottomBar` gives to `showModal`, as each side names it
  // separately.
  const close = useClose<Destination>();
  // Rows show the plain icon and the full label, even for a destination that has a selected icon
  // or a short label.
  return (
    <ModalScaffold title={t(more)}>
      <ul className={styles.list}>
        {destinations.map((destination) => (
          <li key={destination.key}>
            <button type="button" className={styles.row} onClick={() => close(destination)}>
              <Icon path={destination.icon} size={24} />
              <span className={styles.label}>{t(destination.label)}</span>
              <Icon path={mdiChevronRight} />
            </button>
          </li>
        ))}
      </ul>
    </ModalScaffold>
  );
}
