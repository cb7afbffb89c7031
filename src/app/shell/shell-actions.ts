import { newId } from '#core/data/new-id.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { profilePath } from '#features/account/paths.ts';
import { lookUpPath, newCasePath, searchPath } from '#features/cases/paths.ts';
import { notificationsPath } from '#features/notifications/paths.ts';
import { appNavigatorProvider } from '../navigator.ts';
import { branchDestinations, type Destination } from '../routes/destinations.ts';
import { topOf } from '../view.ts';

export type ShellActions = ReturnType<typeof shellActions>;

/** The actions of the shell's buttons and shortcuts. */
export const shellActionsProvider = service('shellActions', shellActions);

function shellActions(ref: Ref) {
  const navigator = ref.read(appNavigatorProvider);
  const open = (url: string) => {
    if (topOf(navigator.opened().view)?.url !== url) void navigator.push(url);
  };
  return {
    /** Opens a destination as it was left. If it is already open, returns to its first page. */
    goTo(destination: Destination): void {
      if (destination.fullScreen) open(destination.path);
      else navigator.switchTo(branchDestinations.indexOf(destination), destination.path);
    },
    openNewRepair: () => open(newCasePath),
    openNotifications: () => open(notificationsPath),
    openProfile: () => open(profilePath),
    // Each search gets its own location, so that the same code can be searched twice in a row.
    openScan: () => navigator.go(searchPath(newId())),
    lookUp: (text: string) => navigator.go(lookUpPath(text, newId())),
  };
}
