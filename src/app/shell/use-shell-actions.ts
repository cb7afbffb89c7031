import { useMemo } from 'react';
import { type Container, useContainer } from '#core/providers/index.ts';
import { appNavigatorProvider } from '../navigator.ts';
import { branchDestinations, type Destination } from '../routes/destinations.ts';
import { topOf } from '../view.ts';
import { visibleDestinationsProvider } from './visible-destinations.ts';

export type ShellActions = ReturnType<typeof shellActions>;

/** What the shell's controls and shortcuts do. The shell has them once and hands them on. */
export function useShellActions(): ShellActions {
  const container = useContainer();
  return useMemo(() => shellActions(container), [container]);
}

function shellActions(container: Container) {
  const navigator = container.read(appNavigatorProvider);
  const canScan = () => container.read(visibleDestinationsProvider).some(({ key }) => key === 'scan');
  // Goes on from the scan that a reload has brought back.
  let scans = Number(new URLSearchParams(location.search).get('scan')) || 0;
  const open = (url: string) => {
    if (topOf(navigator.opened().view)?.url !== url) void navigator.push(url);
  };
  return {
    /** Brings a destination back as it was left; the current one goes back to its first page. */
    goTo(destination: Destination): void {
      if (destination.fullScreen) open(destination.path);
      else navigator.switchTo(branchDestinations.indexOf(destination), destination.path);
    },
    openNewRepair: () => open('/cases/new'),
    openNotifications: () => open('/notifications'),
    openProfile: () => open('/me'),
    openScan(): void {
      if (canScan()) navigator.go('/scan?focus=1');
    },
    lookUp(words: string): void {
      const text = words.trim();
      if (text) navigator.go(`/scan?${new URLSearchParams({ q: text })}`);
    },
    /** Each scan is a location of its own: the same code twice is looked up twice. */
    lookUpScanned(code: string): void {
      if (canScan()) navigator.go(`/scan?${new URLSearchParams({ q: code, scan: String(++scans) })}`);
    },
  };
}
