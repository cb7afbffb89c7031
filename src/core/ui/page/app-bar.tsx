import { Children, Fragment, useContext } from 'react';
import { useWidth } from '../layout/form-factor.ts';
import { ActionButton } from './action-button.tsx';
import styles from './app-bar.module.css';
import { BackButton } from './back-button.tsx';
import { barRoom } from './bar-room.ts';
import { CountPill } from './count-pill.tsx';
import { OverflowMenu } from './overflow-menu.tsx';
import type { PageBar } from './page-header.tsx';
import { ShellContext } from './shell.ts';

/** The head of a page on a phone: its own actions, then what the shell lends. */
export function AppBar({ title, shortTitle = title, count, actions, overflow, onBack }: PageBar) {
  const { tools, actions: lent = [] } = useContext(ShellContext) ?? {};
  const width = useWidth();
  const shellTools = Children.toArray(tools);
  const slots = barRoom({ width, hasBack: onBack !== undefined, fixed: shellTools.length });
  // What finds no room goes to a menu, whose button takes a slot itself. Where it holds only what the shell lends, the title
  // makes room: the bell with its count stays in sight.
  const hasMenu = overflow.length > 0 || !actions.every(isPinned) || actions.length > slots;
  const free = hasMenu ? Math.max(0, slots - 1) : slots;
  // Where the bar is full, what the page is about comes before what can be done with it.
  const pinned = actions.filter(isPinned).slice(0, free);
  const menu = [...actions.filter((action) => !pinned.includes(action)), ...overflow];
  const room = free - pinned.length;
  menu.push(
    ...lent.slice(room).map((action) => ({ ...action, testId: action.testId && `${action.testId}.menu` })),
  );
  return (
    <header className={styles.bar} data-testid="tvx_page.app_bar">
      {onBack && <BackButton onPress={onBack} />}
      <div className={styles.heading}>
        <div className={styles.words}>
          <h1
            className={shortTitle.includes(' ') ? styles.title : `${styles.title} ${styles.unbroken}`}
            style={{
              '--letters': shortTitle.length,
              '--longest': longestWord(shortTitle),
              '--digits': count === undefined ? 0 : String(count).length + 3.5,
            }}
          >
            {shortTitle}
          </h1>
          {count !== undefined && <CountPill count={count} />}
        </div>
      </div>
      {pinned.map((action) => (
        <ActionButton key={action.label} action={action} variant="transparent" iconOnly />
      ))}
      {menu.length > 0 && <OverflowMenu actions={menu} />}
      {lent
        .slice(0, room)
        .reverse()
        .map((action) => (
          <Fragment key={action.label}>
            {action.button ?? <ActionButton action={action} variant="transparent" iconOnly />}
          </Fragment>
        ))}
      {shellTools}
    </header>
  );
}

function longestWord(title: string): number {
  return Math.max(...title.split(' ').map(({ length }) => length));
}

function isPinned({ pinned, icon }: PageBar['actions'][number]): boolean {
  return Boolean(pinned && icon);
}
