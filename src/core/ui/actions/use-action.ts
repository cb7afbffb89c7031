import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';

/**
 * Work that a control starts and that takes time. While it runs it is `busy` and does not start again; a failure
 * stays in `error` until the next try. `done` gets the result while the component is on screen, never after it was
 * closed: the place to close a dialog or to go to the next page.
 *
 *     const save = useAction(() => repository.save(form), () => navigator.pop());
 *     <IntentButton label={t(saveLabel)} loading={save.busy} onPress={save.run} />
 *     {save.error !== undefined && <Banner tone="danger" message={errorText(save.error)} />}
 */
export function useAction<Arguments extends unknown[], Result>(
  work: (...args: Arguments) => Promise<Result>,
  done?: (result: Result) => unknown,
) {
  const [state, setState] = useState<{ busy: boolean; error?: unknown }>({ busy: false });
  const latest = useRef({ work, done });
  const running = useRef(false);
  const shown = useRef(false);
  const waiting = useRef<Result[]>([]);

  useLayoutEffect(() => {
    latest.current = { work, done };
  });

  const handOver = useCallback(() => {
    if (!shown.current) return;
    for (const result of waiting.current.splice(0)) latest.current.done?.(result);
  }, []);

  // A page that was hidden runs this again when it comes back; one that was closed never does.
  useEffect(() => {
    shown.current = true;
    handOver();
    return () => {
      shown.current = false;
    };
  }, [handOver]);

  const run = useCallback(
    async (...args: Arguments) => {
      if (running.current) return;
      running.current = true;
      setState({ busy: true });
      try {
        waiting.current.push(await latest.current.work(...args));
        setState({ busy: false });
      } catch (error) {
        setState({ busy: false, error });
      } finally {
        running.current = false;
      }
      handOver();
    },
    [handOver],
  );

  return { ...state, run };
}
