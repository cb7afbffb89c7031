import { useEffect, useEffectEvent } from 'react';

/**
 * Calls a function repeatedly while the page is visible. The time counts from the end of the last call. It stops while `ms` is
 * undefined.
 *
 *     useRepeat(job.running ? 1000 : undefined, () => fetchJob(id));
 */
export function useRepeat(ms: number | undefined, run: () => unknown): void {
  const runLatest = useEffectEvent(run);
  useEffect(() => {
    if (ms === undefined) return;
    let timer: ReturnType<typeof setTimeout>;
    let stopped = false;
    const wait = () => {
      timer = setTimeout(async () => {
        try {
          await runLatest();
        } finally {
          if (!stopped) wait();
        }
      }, ms);
    };
    wait();
    return () => {
      stopped = true;
      clearTimeout(timer);
    };
  }, [ms]);
}
