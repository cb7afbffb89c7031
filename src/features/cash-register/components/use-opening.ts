import { useState } from 'react';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import type { CashSession } from '../data/sessions/cash-sessions.ts';
import { openRegister } from '../data/sessions/run-register.ts';
import { registerNotSaved } from '../texts.ts';

/** A form that opens the register with the cash that is in its drawer. That is what was counted when the `last` session ended. */
export function useOpening(last?: CashSession) {
  const container = useContainer();
  const currency = useWatch(shopCurrencyProvider);
  // What is typed stays, even if that session has only just arrived.
  const [lastId] = useState(last?.id);
  return useForm(
    { openingFloat: (last?.countedCash ?? 0) as TypedNumber, note: '' },
    {
      of: `opening-after ${lastId}`,
      check: ({ openingFloat }) => ({
        openingFloat: missing(openingFloat) ?? wrongAmount(openingFloat, { mayBeZero: true }),
      }),
      save({ openingFloat, note }) {
        const opening = { openingFloat: Number(openingFloat), currency, note };
        return container.read(syncWriterProvider).transaction(openRegister, opening);
      },
      failed: registerNotSaved,
    },
  );
}
