/*
 * Shows the team step, which has no fields: its button submits an empty form, and the wizard moves
 * on once that is saved.
 */
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import * as texts from '../texts.ts';
import type { StepProps } from './setup-wizard.tsx';
import { StepPage } from './step-page.tsx';
import { useStep } from './use-step.ts';

export function TeamStep({ onDone }: StepProps) {
  const t = useText();
  const step = useStep({}, { step: 'team', data: () => ({}), onDone });
  // Saving and skipping write the same step, so the button does nothing while either is running.
  const isBusy = step.form.busy || step.skip.busy;
  return (
    <StepPage {...step}>
      <IntentButton
        label={t(texts.workAlone)}
        variant="outline"
        {...(!isBusy && { onPress: step.form.submit })}
        testId="setup.team.alone"
      />
    </StepPage>
  );
}
