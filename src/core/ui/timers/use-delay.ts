import { useEffect, useEffectEvent, useState } from 'react';
import { Delay } from './delay.ts';

interface Options {
  /** Runs a waiting call when the page is left, instead of dropping it. For calls that the user would miss. */
  finishOnLeave?: boolean;
}

/**
 * Calls a function when the user pauses, or after a fixed time. A waiting call is dropped when the screen is closed.
 *
 *     const search = useDelay(setQuery, 300);                          // search.start(text) on each change
 *     const notice = useDelay(() => setNotice(undefined), 3000);       // notice.start() when it shows
 *     const draft = useDelay(saveDraft, 400, { finishOnLeave: true });
 */
export function useDelay<Arguments extends unknown[]>(
  run: (...args: Arguments) => unknown,
  ms: number,
  { finishOnLeave = false }: Options = {},
): Pick<Delay<Arguments>, 'start' | 'cancel' | 'finish'> {
  const runLatest = useEffectEvent(run);
  const [delay] = useState(() => new Delay<Arguments>((...args) => runLatest(...args), ms));
  useEffect(() => {
    delay.resume();
    if (!finishOnLeave) return () => delay.pause();
    const finish = () => delay.finish();
    // React does not unmount a page that is reloaded, and `pagehide` comes too late: the next page has already read the stored
    // data.
    window.addEventListener('beforeunload', finish);
    // A phone can end a hidden app without any event.
    document.addEventListener('visibilitychange', finish);
    return () => {
      window.removeEventListener('beforeunload', finish);
      document.removeEventListener('visibilitychange', finish);
      finish();
    };
  }, [delay, finishOnLeave]);
  return delay;
}
