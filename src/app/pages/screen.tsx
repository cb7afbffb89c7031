import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { type Container, service } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { PageRead } from '#core/ui/page/page-read.tsx';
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

/** Waits until the screen of a location is loaded and has read what it shows. Undefined if there is nothing to wait for. */
export function untilReady(container: Container, url: string): Promise<void> | undefined {
  const located = locate(url);
  if (!located) return undefined;
  const { route, at } = located;
  const loaded = container.read(loadedScreensProvider);
  const read = () => untilRead(container, loaded.get(route)?.reads({ ...at, extra: undefined }) ?? []);
  // A page whose screen can't be loaded says so itself.
  return loaded.has(route) ? read() : loadScreen(container, route).then(read, () => {});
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
  const screen = loaded.get(route);
  return screen && <PageRead reads={screen.reads(at)}>{screen.draw(at)}</PageRead>;
}
