/*
 * Lays out the open pages: the stacks of the shell's branches inside one shell, and the covering
 * pages above it. Pages below the top or in another branch stay mounted and are only marked as not
 * shown, so switching back finds them as they were. A window scanner feeds codes to the shell's
 * lookup while nothing covers it. Popups are loaded later, as their own chunk.
 */
import { useEffect, useState } from 'react';
import { Kept, useContainer, useWatch } from '#core/providers/react.tsx';
import { useWindowScanner } from '#core/ui/scan/use-window-scanner.ts';
import styles from './app.module.css';
import { TitleBar } from './desktop/title-bar.tsx';
import { OpenedPage } from './pages/opened-page.tsx';
import { startingPath } from './routes/redirects.ts';
import { Shell } from './shell/shell.tsx';
import { shellActionsProvider } from './shell/shell-actions.ts';
import { windowsShellProvider } from './shell/windows-shell.ts';
import { useOwnKeys } from './shortcuts/use-shell-keys.ts';
import { useLoaded } from './use-loaded.ts';
import { useOpened } from './use-opened.ts';
import { topOf } from './view.ts';

const loadPopups = () => import('./popups.tsx');

/** Shows all open pages: those inside the shell by branch, and those that cover the shell above it. */
export function App() {
  const container = useContainer();
  const { view, stacks } = useOpened();
  const windows = useWatch(windowsShellProvider);
  useOwnKeys();
  const isCovered = view.over.length > 0;
  // Codes of 4 characters and up are looked up; a covering page switches this off, so a scan can't
  // act on the shell hidden behind it.
  useWindowScanner((code) => {
    // Shorter codes are those of parts.
    if (!isCovered && code.length > 3) container.read(shellActionsProvider).lookUp(code);
  });
  // A branch not opened yet has no stack and adds no pages. With two pages in the current branch,
  // only index 1 is shown, and only it can be popped.
  const inShell = stacks.flatMap((stack = [], branch) =>
    stack.map((page, index) => ({
      page,
      canPop: index > 0,
      shown: !isCovered && branch === view.branch && index === stack.length - 1,
    })),
  );
  return (
    <div className={styles.window}>
      {windows && (
        <TitleBar onSearch={inShell.length > 0 ? container.read(shellActionsProvider).lookUp : undefined} />
      )}
      <div className={styles.app}>
        {inShell.length > 0 && (
          <Kept shown={!isCovered}>
            <Shell branch={view.branch}>
              {inShell.map((opened) => (
                <OpenedPage key={opened.page.id} {...opened} />
              ))}
            </Shell>
          </Kept>
        )}
        {view.over.map((page, index) => (
          <OpenedPage
            key={page.id}
            page={page}
            canPop={view.stack.length + index > 0}
            shown={index === view.over.length - 1}
          />
        ))}
      </div>
      <LatePopups isStarting={topOf(view)?.url === startingPath} />
    </div>
  );
}

/** Loads dialogs and menus after the first page. One that is opened earlier appears slightly later. */
function LatePopups({ isStarting }: { isStarting: boolean }) {
  const [isDue, setDue] = useState(false);
  // While isDue is false nothing is requested.
  const popups = useLoaded(isDue && loadPopups);
  useEffect(() => {
    // The starting path doesn't count as a first page, so the 300 ms begin once another page is on
    // top.
    if (isStarting) return;
    const timer = setTimeout(() => setDue(true), 300);
    return () => clearTimeout(timer);
  }, [isStarting]);
  return popups && <popups.Popups />;
}
