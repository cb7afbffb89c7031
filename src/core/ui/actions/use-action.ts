import { useEffect, useLayoutEffect, useState } from 'react';
import type { Text } from '#core/l10n/text.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showFailure, tellFailure } from '../feedback/show-failure.ts';
import { ActionRunner, type ActionState } from './action-runner.ts';

interface ActionOptions {
  /** Said of a failure that has no words of its own. */
  failed?: Text;
  /** The screen shows the `message` itself, in place of the snack bar, which tells it once the screen was closed. */
  showsError?: boolean;
}

/**
 * Work that a control starts and that takes time. While it runs it is `busy` and does not start again. `done` gets the
 * result while the component is on screen, never after it was closed: the place to close a dialog or to go to the next
 * page. The snack bar tells a failure. What somebody fills in is a `useForm`.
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
  const [runner] = useState(() => new ActionRunner<Arguments, Result>(setState));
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
  // A page that was hidden shows again when it comes back; one that was closed never does.
  useEffect(() => {
    runner.show();
    return () => runner.hide();
  }, [runner]);
  return {
    ...state,
    /** What is said of the failure. */
    message: state.error === undefined ? undefined : errorText(state.error, failed),
    run: runner.run,
    /** Takes back what was said of a failure. */
    forget: () => setState(({ busy }) => ({ busy })),
  };
}
