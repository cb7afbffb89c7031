import { useEffect, useEffectEvent, useState } from 'react';
import { Delay } from './delay.ts';

interface Options {
  /** Runs what is due when the page is left, rather than never: for what the user would miss. */
  finishOnLeave?: boolean;
}

/**
 * Something that waits until the user pauses, or that ends by itself. It is dropped when the screen is closed.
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
    // React does not take down a page that is reloaded, and `pagehide` comes after the next one has read what is kept.
    window.addEventListener('beforeunload', finish);
    // A phone may end an app that is out of sight without a word.
    document.addEventListener('visibilitychange', finish);
    return () => {
      window.removeEventListener('beforeunload', finish);
      document.removeEventListener('visibilitychange', finish);
      finish();
    };
  }, [delay, finishOnLeave]);
  return delay;
}
