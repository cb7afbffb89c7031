import { Children, Fragment, useContext } from 'react';
import { useWidth } from '../layout/form-factor.ts';
import { rem } from '../layout/text-size.ts';
import { ActionButton } from './action-button.tsx';
import styles from './app-bar.module.css';
import { BackButton } from './back-button.tsx';
import {
  barRoom,
  digitsOf,
  isReference,
  isTooLongForBar,
  leastTitleWidth,
  withoutVowelSigns,
} from './bar-room.ts';
import { CountPill } from './count-pill.tsx';
import { OverflowMenu } from './overflow-menu.tsx';
import type { PageBar } from './page-header.tsx';
import { ShellContext } from './shell.ts';

/** The header of a page on a phone: the page's own actions, then those of the app's shell. */
export function AppBar({ title, shortTitle = title, count, actions, overflow, onBack }: PageBar) {
  const { tools, actions: lent = [] } = useContext(ShellContext) ?? {};
  const width = useWidth();
  const shellTools = Children.toArray(tools);
  const bar = { width, hasBack: onBack !== undefined, fixed: shellTools.length };
  const slots = barRoom(bar);
  const titleWidth = leastTitleWidth(shortTitle, count);
  // Actions without room go to a menu, whose button needs a slot as well. If the menu would only contain actions of the shell,
  // the title gives way instead, as long as it can be read, so that the bell and its count stay visible.
  const hasMenu = overflow.length > 0 || !actions.every(isPinned) || actions.length > slots;
  const free = hasMenu ? Math.max(0, slots - 1) : slots;
  // In a full bar, the title is more important than the actions.
  const pinned = actions.filter(isPinned).slice(0, free);
  const menu = [...actions.filter((action) => !pinned.includes(action)), ...overflow];
  const besideMenu = Math.min(free, barRoom({ ...bar, title: titleWidth }) - 1);
  const hasRoom = !hasMenu && pinned.length + lent.length <= free;
  const room = hasRoom ? lent.length : Math.max(0, besideMenu - pinned.length);
  menu.push(
    ...lent.slice(room).map((action) => ({ ...action, testId: action.testId && `${action.testId}.menu` })),
  );
  return (
    <header className={styles.bar} data-testid="tvx_page.app_bar">
      {onBack && <BackButton onPress={onBack} />}
      <div className={styles.heading} style={{ flexBasis: rem(titleWidth) }}>
        <div dir="auto" className={isTooLongForBar(shortTitle) ? styles.shortened : styles.words}>
          <h1
            className={isReference(shortTitle) ? `${styles.title} ${styles.reference}` : styles.title}
            style={{
              '--letters': withoutVowelSigns(shortTitle).length,
              '--digits': digitsOf(count),
            }}
          >
            {shortTitle}
          </h1>
          {count !== undefined && (
            <>
              <span className={styles.gap}> </span>
              <CountPill count={count} />
            </>
          )}
        </div>
      </div>
      <div className={styles.buttons}>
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
      </div>
    </header>
  );
}

function isPinned({ pinned, icon }: PageBar['actions'][number]): boolean {
  return Boolean(pinned && icon);
}
