import { newId } from '#core/data/new-id.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { profilePath } from '#features/account/paths.ts';
import { lookUpPath, newCasePath, searchPath } from '#features/cases/paths.ts';
import { notificationsPath } from '#features/notifications/paths.ts';
import { appNavigatorProvider } from '../navigator.ts';
import { branchDestinations, type Destination } from '../routes/destinations.ts';
import { topOf } from '../view.ts';

export type ShellActions = ReturnType<typeof shellActions>;

/** What the shell's controls and shortcuts do. */
export const shellActionsProvider = service('shellActions', shellActions);

function shellActions(ref: Ref) {
  const navigator = ref.read(appNavigatorProvider);
  const open = (url: string) => {
    if (topOf(navigator.opened().view)?.url !== url) void navigator.push(url);
  };
  return {
    /** Brings a destination back as it was left; the current one goes back to its first page. */
    goTo(destination: Destination): void {
      if (destination.fullScreen) open(destination.path);
      else navigator.switchTo(branchDestinations.indexOf(destination), destination.path);
    },
    openNewRepair: () => open(newCasePath),
    openNotifications: () => open(notificationsPath),
    openProfile: () => open(profilePath),
    // Each time a location of its own: the same code twice is looked up twice.
    openScan: () => navigator.go(searchPath(newId())),
    lookUp: (text: string) => navigator.go(lookUpPath(text, newId())),
  };
}
