import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { type Container, type LiveProvider, service } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { locate } from '../routes/locate.ts';
import type { At, Screen as LoadableScreen, Route } from '../routes/route.ts';
import { UnknownPage } from './unknown-page.tsx';

/** Screens that are already loaded, and can be shown without waiting. */
const loadedScreensProvider = service('loadedScreens', () => new Map<Route, LoadableScreen>());

/** Loads the screen of a location in advance. */
export async function prepareScreen(container: Container, url: string): Promise<void> {
  const route = locate(url)?.route;
  if (route) await loadScreen(container, route);
}

/** What the screen of a location reads before it shows. Nothing if the screen itself has to be loaded. */
export function readsOf(container: Container, url: string): readonly LiveProvider<unknown>[] {
  const located = locate(url);
  const screen = located && container.read(loadedScreensProvider).get(located.route);
  return screen?.reads({ ...located!.at, extra: undefined }) ?? [];
}

async function loadScreen(container: Container, route: Route): Promise<void> {
  const loaded = container.read(loadedScreensProvider);
  if (loaded.has(route)) return;
  const [screen] = await Promise.all([route.screen(), readLeftForms(container)]);
  loaded.set(route, screen);
}

/** Restores input that was not saved when another window took over or a new version was loaded. */
async function readLeftForms(container: Container): Promise<void> {
  const { leftFormsProvider } = await import('#core/ui/form/left-forms.ts');
  await container.read(leftFormsProvider).read();
}

/** The screen of a location. */
export function Screen({ url, extra }: { url: string; extra: unknown }) {
  const located = useMemo(() => locate(url), [url]);
  if (!located) return <UnknownPage url={url} />;
  const { route, at } = located;
  return <LoadedScreen route={route} at={{ ...at, extra }} />;
}

interface LoadedScreenProps {
  route: Route;
  at: At;
}

function LoadedScreen({ route, at }: LoadedScreenProps) {
  const container = useContainer();
  const loaded = container.read(loadedScreensProvider);
  const [failure, setFailure] = useState<{ error: unknown }>();
  const [, showLoaded] = useState(loaded.has(route));
  const reads = useEffectEvent(() => loaded.get(route)?.reads(at) ?? []);
  useEffect(() => {
    loadScreen(container, route)
      .then(() => untilRead(container, reads()))
      .then(
        () => showLoaded(true),
        (error: unknown) => setFailure({ error }),
      );
  }, [container, route]);
  if (failure) throw failure.error;
  return loaded.get(route)?.draw(at);
}
