/*
 * Keeps the desktop tray icon in step with the app. The service watches the language, the
 * keep-running setting and the sync status, so a change to one of them runs it again and hands the
 * tray a fresh tooltip and menu. It then sets what closing the window does, which depends on both
 * the setting and the result of showing the icon. Without a tray it does nothing.
 */
import { syncSessionProvider } from '#core/auth/session.ts';
import { trayProvider } from '#core/device/capabilities.ts';
import { pendingChanges } from '#core/l10n/counts/changes.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { text } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { keepRunningInTrayProvider, setKeepRunning } from './keep-running.ts';

const openApp = text('Ouvrir Tolvanix', 'Open Tolvanix', 'فتح Tolvanix');
const syncNow = text('Synchroniser maintenant', 'Sync now', 'مزامنة الآن');
const keepSyncing = text(
  'Continuer la synchronisation en arrière-plan',
  'Keep syncing in the background',
  'مواصلة المزامنة في الخلفية',
);
const quit = text('Quitter', 'Quit', 'خروج');

/** Updates the tray icon, and decides what closing the window does. */
export const trayIconProvider = service('trayIcon', (ref) => {
  const tray = ref.watch(trayProvider);
  if (!tray) return;
  const t = ref.watch(screenTextProvider);
  const keepsRunning = ref.watch(keepRunningInTrayProvider);
  const { pendingCount } = ref.watch(syncStatusProvider);
  const isThere = tray.show({
    tooltip: pendingCount > 0 ? `Tolvanix · ${t(pendingChanges, { count: pendingCount })}` : 'Tolvanix',
    onOpen: tray.bringToFront,
    menu: [
      { label: t(openApp), onPress: tray.bringToFront },
      {
        label: t(syncNow),
        // Session and engine are read at the press, not when the menu is built. Without a session,
        // no sync is requested.
        onPress: () => void (ref.read(syncSessionProvider) && ref.read(syncEngineProvider).requestSync()),
      },
      {
        label: t(keepSyncing),
        checked: keepsRunning,
        // Passes the opposite of the value this menu was built with: a checked item stores false.
        onPress: () => void setKeepRunning(ref, !keepsRunning),
        apart: true,
      },
      { label: t(quit), onPress: tray.quit, apart: true },
    ],
  });
  // Without the icon, a hidden window could not be opened again.
  tray.whenClosing(keepsRunning && isThere ? tray.hideWindow : tray.quit);
});
