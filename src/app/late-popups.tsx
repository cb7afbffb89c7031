import { type ComponentType, useEffect, useState } from 'react';

/** Loads what opens over the pages, once the first page has had its time. What is opened sooner shows a moment later. */
export function LatePopups({ isStarting }: { isStarting: boolean }) {
  const [loaded, setLoaded] = useState<{ Popups: ComponentType }>();
  useEffect(() => {
    if (isStarting) return;
    const timer = setTimeout(async () => setLoaded(await import('./popups.tsx')), 300);
    return () => clearTimeout(timer);
  }, [isStarting]);
  return loaded && <loaded.Popups />;
}
