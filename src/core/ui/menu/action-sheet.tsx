/*
 * Shows the actions of a menu as buttons inside a modal, which showMenu opens when it gets no
 * pointer position. A tap on a button goes through choose, which closes the sheet and then runs
 * the action.
 */
import { ModalScaffold } from '../modal/modal-scaffold.tsx';
import { useClose } from '../modal/modal-scope.ts';
import styles from './action-sheet.module.css';
import type { MenuAction } from './menu-action.ts';
import { EntryContent, entryClass } from './menu-entry.tsx';

interface ActionSheetProps {
  title: string;
  actions: readonly MenuAction[];
  testId?: string | undefined;
}

/** A menu for touch devices, with the actions as lines of a sheet. */
export function ActionSheet({ title, actions, testId }: ActionSheetProps) {
  const close = useClose();
  const choose = (action: MenuAction) => {
    // The sheet is told to close before onPress runs, so an action that opens a dialog of its own
    // does so after that. What onPress returns is dropped, so a promise is not awaited.
    close();
    action.onPress?.();
  };
  return (
    <ModalScaffold title={title}>
      <ul className={styles.list} data-testid={testId}>
        {actions.map((action) => (
          <li key={action.testId ?? action.label} className={action.apart ? styles.apart : undefined}>
            <button
              type="button"
              className={entryClass(action)}
              disabled={!action.onPress}
              onClick={() => choose(action)}
              data-testid={action.testId}
            >
              <EntryContent {...action} />
            </button>
          </li>
        ))}
      </ul>
    </ModalScaffold>
  );
}
