import { useEffect, useState } from 'react';

/**
 * Loads a part of the app that the first screen does not need. Undefined until it is loaded.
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
