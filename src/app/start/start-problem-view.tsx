/*
 * Explains an error on a whole page and offers one button to get going again. The error is turned
 * into a text asynchronously, and the button connects to the host if the connection was the
 * trouble, then reloads the page.
 */
import { mdiAlertCircleOutline } from '@mdi/js';
import { useEffect, useState } from 'react';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { DeviceLostError } from '#platform/host/device-lost.ts';
import { reloadPage } from './reload-page.ts';
import { type StartProblem, startProblemOf } from './start-problem.ts';
import styles from './start-problem-view.module.css';

/** Shown instead of the app when it cannot start or continue. */
export function StartProblemView({ error: first }: { error: unknown }) {
  const t = useText();
  const goOn = useAction(
    async () => {
      // For 'openElsewhere' and 'takenOver' the press takes the device from the other window. With
      // 'gone' or 'locked' it connects without taking over, and for other errors it only reloads.
      if (reason) await connectToHost({ takeOver: reason !== 'gone' && reason !== 'locked' });
      await reloadPage();
    },
    undefined,
    { showsError: true },
  );
  // A failed press replaces the first error, so the text and the next press follow the latest
  // reason.
  const error = goOn.error ?? first;
  const reason = error instanceof DeviceLostError ? error.reason : undefined;
  const [problem, setProblem] = useState<StartProblem>();
  // The void keeps the promise from React, which expects an effect to return a cleanup function or
  // nothing.
  useEffect(() => void startProblemOf(error).then(setProblem), [error]);
  // Blank only until the first explanation is there; a later one replaces the old text directly.
  if (!problem) return null;
  const { title, message, remedy } = problem;
  return (
    <main className={styles.page}>
      <StateView
        icon={mdiAlertCircleOutline}
        title={t(title)}
        message={t(message, { detail: isolate(String(error)) })}
        action={{ label: t(remedy), loading: goOn.busy, onPress: goOn.run }}
        testId="start-problem"
      />
    </main>
  );
}
