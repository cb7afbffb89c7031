/*
 * Fetches a device's unlock code and shows it in a small modal that closes by itself after 30
 * seconds. If the setting asks for it, the member first proves who they are; only then is the code
 * requested. The promise of the answer is handed down to the components, which show a spinner
 * until it settles and then either the code with its countdown or an error text.
 */
import { Suspense, use, useEffect, useState } from 'react';
import { explained } from '#core/api/explained.ts';
import { secretTypes } from '#core/codes/devices.ts';
import {
  type ItemSecret,
  itemSecretApiProvider,
  pinBeforeSecretsSetting,
} from '#core/files/item-secrets/item-secret-api.ts';
import { useText } from '#core/l10n/language.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { deviceClockProvider } from '#core/time/clock.ts';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { useCountdown } from '#core/ui/timers/use-countdown.ts';
import * as texts from './texts.ts';
import styles from './unlock-secret.module.css';

/**
 * In milliseconds, to be added to the reading of the device clock.
 */
const SHOWN_FOR = 30_000;

/**
 * Carries a failure as a value, so this promise fulfils in either case.
 */
type Answer = Promise<{ secret: ItemSecret } | { error: unknown }>;

/** Shows a device's unlock code for a moment. The server records who looked, so it is asked only once. */
export async function showUnlockSecret(container: Container, caseId: string, itemId: string): Promise<void> {
  // This must come before the request: a member who fails or cancels the check causes no recorded
  // view. The sign-in code is loaded only when it is needed.
  if (container.read(pinBeforeSecretsSetting)) {
    const { proveIdentity } = await import('#features/sign-in/index.ts');
    if (!(await proveIdentity(container))) return;
  }
  // Started here and not in a component, because React may render a suspended component again, and
  // each new request would count as another view.
  const revealing = container.read(itemSecretApiProvider).reveal(caseId, itemId);
  // Turning a rejection into `{ error }` lets the modal show the message itself; a rejected
  // promise would make `use` throw to an error boundary.
  const answer: Answer = explained(revealing, texts.secretProblems).then(
    (secret) => ({ secret }),
    (error: unknown) => ({ error }),
  );
  await showModal(container, <UnlockSecret answer={answer} />, { size: 's' });
}

function UnlockSecret({ answer }: { answer: Answer }) {
  const t = useText();
  return (
    <ModalScaffold title={t(texts.unlockCode)}>
      <div className={styles.content} aria-live="polite">
        <Suspense fallback={<Spinner size={32} />}>
          <Revealed answer={answer} />
        </Suspense>
      </div>
    </ModalScaffold>
  );
}

function Revealed({ answer }: { answer: Answer }) {
  const errorText = useErrorText();
  // Suspends until the answer is there, so the promise has to be the same one on each render.
  const revealed = use(answer);
  if ('error' in revealed) {
    return <p data-testid="secret-error">{errorText(revealed.error, texts.secretProblems.other)}</p>;
  }
  return <Secret secret={revealed.secret} />;
}

function Secret({ secret: { type, value } }: { secret: ItemSecret }) {
  const t = useText();
  const close = useClose();
  const clock = useContainer().read(deviceClockProvider);
  // Set once, when the code appears, so a slow answer takes nothing from the 30 seconds. With the
  // clock at 1,000,000 the end is 1,030,000, however often the countdown renders.
  const [until] = useState(() => clock() + SHOWN_FOR);
  const count = useCountdown(until);
  useEffect(() => {
    if (count === 0) close();
  }, [count, close]);
  // A pattern stored as `1-2-5` reads `1 → 2 → 5`. The paragraph below is fixed to left-to-right,
  // so that the order also holds in Arabic.
  const written = type === 'pattern' ? value.reveal().replaceAll('-', ' → ') : value.reveal();
  return (
    <>
      <p>{t(secretTypes.labels[type])}</p>
      <p className={styles.value} dir="ltr" data-testid="secret-value">
        {written}
      </p>
      <p className={styles.countdown} aria-live="off">
        {t(texts.hiddenIn, { count })}
      </p>
    </>
  );
}
