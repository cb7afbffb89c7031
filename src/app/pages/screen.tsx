import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { service, useContainer } from '#core/providers/index.ts';
import { locate } from '../routes/locate.ts';
import type { At, Route } from '../routes/route.ts';
import { PlaceholderPage } from './placeholder-page.tsx';
import { UnknownPage } from './unknown-page.tsx';

/** The screens that have been loaded, so that they show at once from then on. */
const loadedScreensProvider = service('loadedScreens', () => new Map<Route, (at: At) => ReactNode>());

/** What a location shows. */
export function Screen({ url, extra }: { url: string; extra: unknown }) {
  const located = useMemo(() => locate(url), [url]);
  if (!located) return <UnknownPage url={url} />;
  const { route, at } = located;
  if (typeof route.screen === 'string') return <PlaceholderPage screen={route.screen} url={url} />;
  return <LoadedScreen route={route} load={route.screen} at={{ ...at, extra }} />;
}

interface LoadedScreenProps {
  route: Route;
  load: () => Promise<(at: At) => ReactNode>;
  at: At;
}

function LoadedScreen({ route, load, at }: LoadedScreenProps) {
  const loaded = useContainer().read(loadedScreensProvider);
  const [failure, setFailure] = useState<{ error: unknown }>();
  const [, showLoaded] = useState(loaded.has(route));
  useEffect(() => {
    if (loaded.has(route)) return;
    load().then(
      (screen) => {
        loaded.set(route, screen);
        showLoaded(true);
      },
      (error: unknown) => setFailure({ error }),
    );
  }, [loaded, route, load]);
  if (failure) throw failure.error;
  return loaded.get(route)?.(at);
}
