import { useEffect, useState } from 'react';

/**
 * A part of the app that is not needed for the first screen: what its file exports, once somebody has asked for it and it
 * has come.
 *
 *     const shell = useLoaded(isSignedIn && loadShell); // const loadShell = () => import('./shell/shell.tsx');
 *     return shell && <shell.Shell />;
 */
export function useLoaded<T>(load: (() => Promise<T>) | false): T | undefined {
  const [loaded, setLoaded] = useState<{ part: T } | { error: unknown }>();
  useEffect(() => {
    if (!load) return;
    load().then(
      (part) => setLoaded({ part }),
      (error: unknown) => setLoaded({ error }),
    );
  }, [load]);
  if (loaded && 'error' in loaded) throw loaded.error;
  return loaded?.part;
}
