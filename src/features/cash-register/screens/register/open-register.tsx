import { useText } from '#core/l10n/language.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { Form } from '#core/ui/form/form.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { openRegister } from '../../data/sessions/run-register.ts';
import * as texts from './texts.ts';

/** Counts what lies in the drawer before the first payment. */
export function OpenRegister() {
  const t = useText();
  const container = useContainer();
  const currency = useWatch(shopCurrencyProvider);
  const form = useForm(
    { openingFloat: 0 as TypedNumber, note: '' },
    {
      check: ({ openingFloat }) => ({
        openingFloat: missing(openingFloat) ?? wrongAmount(openingFloat, { mayBeZero: true }),
      }),
      save({ openingFloat, note }) {
        const opening = { openingFloat: Number(openingFloat), currency, note };
        const now = container.read(clockProvider)();
        return container.read(syncWriterProvider).transaction((tx) => openRegister(tx, opening, now));
      },
      failed: texts.notSaved,
    },
  );
  return (
    <Section title={t(texts.openTheRegister)} testId="cash-open-card">
      <Form form={form} savesOnEnter>
        <Stack>
          <div>
            {t(texts.nothingOpen)}
            <Note>{t(texts.countFirst)}</Note>
          </div>
          <AmountField
            {...form.field('openingFloat')}
            label={t(texts.openingFloat)}
            required
            testId="cash-open-float"
          />
          <TextField
            {...form.field('note')}
            label={t(texts.optionalNote)}
            maxLength={500}
            testId="cash-open-note"
          />
          <FormMessage form={form} testId="cash-open-error" />
          <Stack align="end">
            <IntentButton
              label={t(texts.openTheRegister)}
              loading={form.busy}
              onPress={form.submit}
              testId="cash-open-submit"
            />
          </Stack>
        </Stack>
      </Form>
    </Section>
  );
}
