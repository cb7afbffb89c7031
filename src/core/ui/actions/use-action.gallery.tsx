/*
 * Tries out `useAction` with work that fails and succeeds by turns, so one button shows both
 * outcomes. A press goes through `payment.run`; a failure comes back as `payment.message` and
 * fills the banner, while a success calls the second argument, which opens the snack bar.
 */
import { mdiCashRegister } from '@mdi/js';
import { useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Banner } from '../feedback/banner.tsx';
import { showSnack } from '../feedback/snack.ts';
import { Sample } from '../gallery/sample.tsx';
import { IntentButton } from './intent-button.tsx';
import { useAction } from './use-action.ts';

const takePayment = text('Encaisser 4 500 DA', 'Take 4,500 DA', 'تحصيل 4500 د.ج');
const recorded = text('Paiement enregistré', 'Payment recorded', 'تم تسجيل الدفعة');
const registerClosed = text(
  'La caisse est fermée. Ouvrez-la, puis réessayez.',
  'The cash register is closed. Open it, then try again.',
  'الصندوق مغلق. افتحه ثم أعد المحاولة.',
);

export function FailsThenWorks() {
  const t = useText();
  const container = useContainer();
  // A ref, so the count outlives renders without causing one.
  const tries = useRef(0);
  const payment = useAction(
    async () => {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      tries.current++;
      // Odd tries fail: the first gives 1 % 2 = 1 and throws, the second gives 0 and resolves, the
      // third throws again.
      if (tries.current % 2 === 1) throw new Error('register closed');
    },
    () => showSnack(container, t(recorded)),
    { showsError: true, failed: registerClosed },
  );
  return (
    <Sample name="fails the first time, works the second" wide>
      {payment.message && <Banner tone="danger" message={payment.message} />}
      <IntentButton
        label={t(takePayment)}
        icon={mdiCashRegister}
        intent="positive"
        loading={payment.busy}
        onPress={payment.run}
      />
    </Sample>
  );
}
