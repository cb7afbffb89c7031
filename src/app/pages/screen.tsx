import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { type Container, service, useContainer } from '#core/providers/index.ts';
import { locate } from '../routes/locate.ts';
import type { At, Route } from '../routes/route.ts';
import { PlaceholderPage } from './placeholder-page.tsx';
import { UnknownPage } from './unknown-page.tsx';

/** The screens that have been loaded, so that they show at once from then on. */
const loadedScreensProvider = service('loadedScreens', () => new Map<Route, (at: At) => ReactNode>());

/** Loads what a location shows before anybody opens it. */
export async function prepareScreen(container: Container, url: string): Promise<void> {
  const route = locate(url)?.route;
  if (typeof route?.screen === 'function') await loadScreen(container, route, route.screen);
}

async function loadScreen(container: Container, route: Route, load: Load): Promise<void> {
  const loaded = container.read(loadedScreensProvider);
  if (!loaded.has(route)) loaded.set(route, await load());
}

/** What a location shows. */
export function Screen({ url, extra }: { url: string; extra: unknown }) {
  const located = useMemo(() => locate(url), [url]);
  if (!located) return <UnknownPage url={url} />;
  const { route, at } = located;
  if (typeof route.screen === 'string') return <PlaceholderPage screen={route.screen} url={url} />;
  return <LoadedScreen route={route} load={route.screen} at={{ ...at, extra }} />;
}

type Load = () => Promise<(at: At) => ReactNode>;

interface LoadedScreenProps {
  route: Route;
  load: Load;
  at: At;
}

function LoadedScreen({ route, load, at }: LoadedScreenProps) {
  const container = useContainer();
  const loaded = container.read(loadedScreensProvider);
  const [failure, setFailure] = useState<{ error: unknown }>();
  const [, showLoaded] = useState(loaded.has(route));
  useEffect(() => {
    if (loaded.has(route)) return;
    loadScreen(container, route, load).then(
      () => showLoaded(true),
      (error: unknown) => setFailure({ error }),
    );
  }, [container, loaded, route, load]);
  if (failure) throw failure.error;
  return loaded.get(route)?.(at);
}
