/*
 * Runs the guided tour once per signed-in member, when the dashboard is free. The state goes from
 * 'unknown' to 'due' when the tour flag says so, to 'running' when the code is loaded and the page
 * is ready, and to 'over' at the end.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { syncSessionProvider } from '#core/auth/session.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { isTyping } from '#core/ui/fields/is-typing.ts';
import { openMenuProvider } from '#core/ui/menu/open-menu.ts';
import { openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { shownPage } from '#core/ui/page/shown-page.ts';
import { useRepeat } from '#core/ui/timers/use-repeat.ts';
import { tourFlagProvider } from '#features/tour/data/tour-flag.ts';
import { appNavigatorProvider } from './navigator.ts';
import { useLoaded } from './use-loaded.ts';
import { topOf } from './view.ts';

/**
 * A constant outside the components, because useLoaded loads again whenever it is given another
 * function.
 */
const loadTour = () => import('#features/tour/components/guided-tour.tsx');

/** Starts the guided tour on the dashboard for members who have not seen it. */
export function TourHost() {
  const member = useWatch(syncSessionProvider)?.userId;
  // The key makes React start afresh for another member, with the state back at 'unknown'.
  return member && <MemberTour key={member} />;
}

function MemberTour() {
  const container = useContainer();
  const isOnDashboard = useIsOnDashboard();
  const [state, setState] = useState<'unknown' | 'due' | 'running' | 'over'>('unknown');
  const tour = useLoaded((state === 'due' || state === 'running') && loadTour);
  useEffect(() => {
    // Asks only on the dashboard. If the tour is not due, the state stays 'unknown', and coming
    // back to the dashboard asks again.
    if (!isOnDashboard || state !== 'unknown') return;
    void container
      .read(tourFlagProvider)
      ?.shouldShow()
      .then((isDue) => isDue && setState('due'));
  }, [container, isOnDashboard, state]);
  // Waits until nobody is typing and the elements that the tour points at are there.
  useRepeat(state === 'due' && isOnDashboard ? 300 : undefined, () => {
    // Looked at again every 300 ms while the tour is due. An open menu or a focused field only
    // delays the start.
    const isBusy = isTyping() || container.read(openMenuProvider);
    if (tour && shownPage() && !isBusy) setState('running');
  });
  if (!tour || state !== 'running') return null;
  const end = () => {
    // Closes the tour at once, without waiting for the flag to be stored.
    setState('over');
    void container.read(tourFlagProvider)?.markCompleted();
  };
  // Leaving the dashboard pauses the tour and does not end it, so it stays mounted.
  return <tour.GuidedTour paused={!isOnDashboard} onEnd={end} />;
}

/** Whether the dashboard is visible, with nothing above it. */
function useIsOnDashboard(): boolean {
  const navigator = useContainer().read(appNavigatorProvider);
  const { view } = useSyncExternalStore(navigator.subscribe, navigator.opened);
  const isCovered = useWatch(openModalsProvider).length > 0;
  // Compares the whole URL, query included: "/" counts, "/?a=1" does not.
  return topOf(view)?.url === '/' && !isCovered;
}
