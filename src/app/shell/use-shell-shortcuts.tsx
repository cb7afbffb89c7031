/*
 * Connects the shell's keyboard shortcuts to what they do. The key listener reports a shortcut by
 * name, a table maps that name to a function, and the function calls the shell's actions or opens
 * the help. Permissions and search handlers are read from the container at that moment, so a
 * shortcut follows the current state without a new render.
 */
import { useEffect } from 'react';
import { presentHandler } from '#core/navigation/handlers.ts';
import { searchShortcutHandlersProvider } from '#core/navigation/shortcuts.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { newCasePath } from '#features/cases/paths.ts';
import { prepareScreen } from '../pages/screen.tsx';
import type { DestinationKey } from '../routes/destinations.ts';
import type { ShellShortcut } from '../shortcuts/shortcut-keys.ts';
import { useShellKeys } from '../shortcuts/use-shell-keys.ts';
import type { ShellActions } from './shell-actions.ts';
import { mayCreateCasesProvider, visibleDestinationsProvider } from './visible-destinations.ts';

/** Pages that are opened by a key, often by people who continue typing at once. So they are loaded in advance. */
const openedByKey = ['/scan', newCasePath];

export function useShellShortcuts(actions: ShellActions): void {
  const container = useContainer();
  useEffect(() => {
    // After the first page, so as not to slow it down. If this fails, the page is loaded when it is opened.
    const timer = setTimeout(() => {
      for (const url of openedByKey) prepareScreen(container, url).catch(() => {});
    }, 1000);
    // Leaving within the first second cancels the loading; pages that have begun to load are not
    // stopped.
    return () => clearTimeout(timer);
  }, [container]);
  // The table is built anew for each shortcut, which is cheap and needs no memo.
  useShellKeys((shortcut) => shortcutActions(container, actions)[shortcut]());
}

/**
 * The `Record` type makes the compiler demand an entry for each `ShellShortcut`.
 */
function shortcutActions(container: Container, actions: ShellActions): Record<ShellShortcut, () => unknown> {
  const goTo = (wanted: DestinationKey) => {
    // A destination that is hidden from this member is not found, and the key then does nothing.
    const destination = container.read(visibleDestinationsProvider).find(({ key }) => key === wanted);
    if (destination) actions.goTo(destination);
  };
  const search = () => {
    // A page that has registered its own search takes precedence over the scan page, for `/` and
    // F2 alike.
    const ownSearch = presentHandler(container.read(searchShortcutHandlersProvider));
    if (ownSearch) ownSearch();
    else actions.openScan();
  };
  return {
    newCase: () => container.read(mayCreateCasesProvider) && actions.openNewRepair(),
    search,
    scan: search,
    goDashboard: () => goTo('dashboard'),
    goCases: () => goTo('cases'),
    goCustomers: () => goTo('customers'),
    help: () => showHelp(container),
  };
}

async function showHelp(container: Container): Promise<void> {
  // Loaded on demand, so that the sheet costs nothing until someone asks for help.
  const { ShortcutsHelpSheet } = await import('../shortcuts/shortcuts-help-sheet.tsx');
  await showModal(container, <ShortcutsHelpSheet />);
}
