import { useEffect, useLayoutEffect, useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import type { Text } from '#core/l10n/text.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showFailure, tellFailure } from '../feedback/show-failure.ts';
import { ActionRunner, type ActionState } from './action-runner.ts';

interface ActionOptions {
  /** The message for failures without words of their own. */
  failed?: Text;
  /** The screen shows `message` itself. The snack bar is only used if the screen has been closed. */
  showsError?: boolean;
}

/**
 * Work that a control starts and that takes time. While it runs it cannot be started again, and `busy` is true as soon as people
 * notice that they wait. `done` receives the result, but only while the component is on the screen: use it to close a dialog or
 * open the next page. Failures are shown in the snack bar. For input, use a `useForm`.
 *
 *     const print = useAction(() => printer.print(label), undefined, { failed: notPrinted });
 *     <IntentButton label={t(printLabel)} loading={print.busy} onPress={print.run} />
 */
export function useAction<Arguments extends unknown[], Result>(
  work: (...args: Arguments) => Promise<Result>,
  done?: (result: Result) => unknown,
  { failed, showsError = false }: ActionOptions = {},
) {
  const container = useContainer();
  const errorText = useErrorText();
  const [state, setState] = useState<ActionState>({ busy: false });
  const change = (next: ActionState) => setState((latest) => (sameValue(latest, next) ? latest : next));
  const [runner] = useState(() => new ActionRunner<Arguments, Result>(change));
  const reported = async (...args: Arguments) => {
    try {
      return await work(...args);
    } catch (error) {
      if (showsError) noteFailure(container, error);
      else showFailure(container, error, failed);
      throw error;
    }
  };
  const unseen = (error: unknown) => tellFailure(container, error, failed);
  useLayoutEffect(() => runner.follow(reported, done, showsError ? unseen : undefined));
  // A hidden page can show results again when it comes back. A closed one cannot.
  useEffect(() => {
    runner.show();
    return () => runner.hide();
  }, [runner]);
  return {
    ...state,
    /** The text of the failure. */
    message: state.error === undefined ? undefined : errorText(state.error, failed),
    run: runner.run,
    /** Whether it runs, which `busy` only says of work that takes a moment. For what must not happen meanwhile. */
    isRunning: runner.isRunning,
    /** Removes the failure's message. */
    forget: () => setState((latest) => (latest.error === undefined ? latest : { busy: latest.busy })),
  };
}
