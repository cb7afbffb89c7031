import { useEffect, useState } from 'react';

/**
 * A part of the app that is not needed for the first screen: what its file exports, once somebody has asked for it and it
 * has come.
 *
 *     const popups = useLoaded(isDue && loadPopups); // const loadPopups = () => import('./popups.tsx');
 *     return popups && <popups.Popups />;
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
