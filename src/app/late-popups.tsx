import { type ComponentType, useEffect, useState } from 'react';

/** Loads what opens over the pages once the first page has had its time. What is opened sooner shows a moment later. */
export function LatePopups() {
  const [loaded, setLoaded] = useState<{ Popups: ComponentType }>();
  useEffect(() => {
    const timer = setTimeout(async () => setLoaded(await import('./popups.tsx')), 500);
    return () => clearTimeout(timer);
  }, []);
  return loaded && <loaded.Popups />;
}
