/*
 * Runs the tray icon against an in-memory tray and checks what closing the window does: it hides
 * while the app may go on in the tray, and ends the app otherwise. The menu and tooltip are read
 * from the icon the provider has set.
 */
import { expect, it } from 'vitest';
import { preferencesStoreProvider, trayProvider } from '#core/device/capabilities.ts';
import { languageProvider } from '#core/l10n/screen-language.ts';
import { Container, override } from '#core/providers/index.ts';
import { type SyncStatus, syncStatusProvider } from '#core/sync/sync-status.ts';
import { memoryTray } from '#platform/tray.ts';
import { trayIconProvider } from './tray-icon.ts';

function desktop(pendingCount = 0, options = {}) {
  const tray = memoryTray(options);
  const status: SyncStatus = { state: 'pending', pendingCount, issueCount: 0, lastSyncedAt: undefined };
  const container = new Container([
    override(trayProvider, () => tray),
    override(syncStatusProvider, () => status),
  ]);
  // The provider works only while something listens to it; without this no icon would be set.
  container.subscribe(trayIconProvider, () => {});
  // Looks the entry up anew on each press, since the menu changes. An unknown label presses
  // nothing and raises no error.
  const press = (label: string) => tray.icon?.menu.find((entry) => entry.label === label)?.onPress();
  return { tray, container, press };
}

it('goes on without its window until that is turned off', () => {
  const { tray, container, press } = desktop();
  tray.closeWindow();
  expect(tray.window).toBe('hidden');
  press('Ouvrir Tolvanix');
  expect(tray.window).toBe('open');

  // This entry is a switch that starts on, so one press turns it off, both in the menu and in the
  // stored preference.
  press('Continuer la synchronisation en arrière-plan');
  expect(tray.icon?.menu.map(({ checked }) => checked)).toContain(false);
  expect(container.read(preferencesStoreProvider).read('tvx.desktop.keep_running')).toBe('false');
  tray.closeWindow();
  expect(tray.window).toBe('ended');
});

it('ends with its window where the system takes no icon', () => {
  const { tray } = desktop(0, { takesIcon: false });
  tray.closeWindow();
  expect(tray.window).toBe('ended');
});

// No count is shown for 0. Arabic has a dual, so 2 is a word without a digit, while 11 takes the
// digit and another noun form.
it.each([
  [0, 'en', 'Tolvanix'],
  [1, 'fr', 'Tolvanix · 1 modification en attente'],
  [2, 'ar', 'Tolvanix · تعديلان في الانتظار'],
  [11, 'ar', 'Tolvanix · 11 تعديلًا في الانتظار'],
] as const)('tells of %s changes in %s', (count, language, tooltip) => {
  const { tray, container } = desktop(count);
  // Changed after the icon is set, so the tooltip has to follow the language.
  container.set(languageProvider, language);
  expect(tray.icon?.tooltip).toBe(tooltip);
});
