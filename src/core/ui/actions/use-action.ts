import { useEffect, useLayoutEffect, useState } from 'react';
import { noteFailure } from '#core/log/note-failure.ts';
import { useContainer } from '#core/providers/index.ts';
import { ActionRunner, type ActionState } from './action-runner.ts';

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
  const container = useContainer();
  const [state, setState] = useState<ActionState>({ busy: false });
  const [runner] = useState(() => new ActionRunner<Arguments, Result>(showState));
  useLayoutEffect(() => runner.follow(work, done));
  // A page that was hidden shows again when it comes back; one that was closed never does.
  useEffect(() => {
    runner.show();
    return () => runner.hide();
  }, [runner]);
  return {
    ...state,
    run: runner.run,
    /** Takes back what was said of a failure. */
    forget: () => setState(({ busy }) => ({ busy })),
  };

  function showState(next: ActionState): void {
    if (next.error !== undefined) noteFailure(container, next.error);
    setState(next);
  }
}
