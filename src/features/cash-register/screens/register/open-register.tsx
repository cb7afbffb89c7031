/*
 * Shows the form that starts a session with an opening float and an optional note. Values, checks
 * and saving come from `useOpening`, and this component only ties them to the fields and to the
 * ways of submitting. The button and the save shortcut run the same `form.submit`, so neither can
 * bypass what the other checks.
 */
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { optionalNote } from '#core/l10n/words.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useLeaveGuard } from '#core/ui/form/use-leave-guard.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { useSaveShortcut } from '#core/ui/page/use-save-shortcut.ts';
import { LateCash } from '../../components/late-cash.tsx';
import { useOpening } from '../../components/use-opening.ts';
import { openingFloat, openTheRegister } from '../../texts.ts';
import * as texts from './texts.ts';

/** Opens the register with the cash that is in its drawer. */
export function OpenRegister() {
  const t = useText();
  // The names `openingFloat` and `note` used in the fields below have to match the values that
  // this hook keeps.
  const form = useOpening();
  // Active once something has been typed. The guard also learns whether a save is running, which
  // the closing form does not tell it.
  useLeaveGuard(form.dirty, useNavigator().pop, { interrupt: form.interrupt, isSaving: form.isSaving });
  // Has to stay the same function as the button's `onPress`, so that both ways of saving share one
  // busy state and one error message.
  useSaveShortcut(form.submit);
  return (
    <Section title={t(openTheRegister)} testId="cash-open-card">
      <Form form={form} savesOnEnter saveLabel={t(openTheRegister)}>
        <Stack>
          <div>
            {t(texts.nothingOpen)}
            <Note>{t(texts.countFirst)}</Note>
          </div>
          <LateCash />
          <AmountField
            {...form.field('openingFloat')}
            label={t(openingFloat)}
            required
            testId="cash-open-float"
          />
          <TextField
            {...form.field('note')}
            label={t(optionalNote)}
            maxLength={textLimits.note}
            testId="cash-open-note"
          />
          <FormMessage form={form} testId="cash-open-error" />
          <Stack align="end">
            <IntentButton
              label={t(openTheRegister)}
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
