/*
 * Chooses the buttons of the intake form from the current step and from whether the form is shown
 * in steps. In steps, the main button leads on until the last step, where it saves; on one page it
 * saves at once. The step, the saving state and the errors all live in the intake object, and the
 * bar only calls its functions.
 */
import { mdiCheck } from '@mdi/js';
import { useErrorText } from '#core/l10n/error-text.ts';
import { useText } from '#core/l10n/language.ts';
import { back, next } from '#core/l10n/messages.ts';
import { useBack, useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { FormErrorBanner } from '#core/ui/feedback/form-error-banner.tsx';
import { FormActionBar } from '#core/ui/form/form-action-bar.tsx';
import type { IntakeStep } from './intake-state.ts';
import { draftSaved, saveFailed, saveRepair, saving } from './texts.ts';
import type { Intake } from './use-intake.ts';

interface IntakeBarProps {
  intake: Intake;
  /** The form is shown step by step. */
  inSteps: boolean;
}

/** The buttons at the foot of the form: on to the next step, in the end to the repair. */
export function IntakeBar({ intake, inSteps }: IntakeBarProps) {
  const t = useText();
  const navigator = useNavigator();
  const { step, showStep, isSaving, isDraftKept } = intake;
  // Undefined on the first step and on the single page. This one value decides both what useBack
  // gets and whether the bar offers back or cancel, so the two cannot disagree.
  const showFormer = inSteps && step > 0 ? () => showStep((step - 1) as IntakeStep) : undefined;
  useBack(showFormer);
  // Used only below step 2, which is why the cast holds: from 0 or 1, the next step is 1 or 2.
  const goOn = {
    label: t(next),
    onPress: () => showStep((step + 1) as IntakeStep),
    testId: 'intake-next',
  };
  const save = {
    label: t(isSaving ? saving : saveRepair),
    icon: mdiCheck,
    loading: isSaving,
    onPress: intake.save,
    testId: 'intake-submit',
  };
  const goBack = (
    <IntentButton
      label={t(back)}
      intent="neutral"
      variant="outline"
      onPress={showFormer}
      testId="intake-back"
      leadsOn
    />
  );
  return (
    <FormActionBar
      {...(inSteps && step < 2 ? goOn : save)}
      {...(showFormer ? { secondary: goBack } : { onCancel: navigator.pop, cancelTestId: 'intake-cancel' })}
      shortcut={inSteps ? undefined : 'Ctrl+S'}
      status={isDraftKept && <span data-testid="intake-draft-saved">{t(draftSaved)}</span>}
      message={<Message intake={intake} />}
    />
  );
}

/** Why the repair was not saved. */
function Message({ intake: { errors, failure } }: Pick<IntakeBarProps, 'intake'>) {
  // A failure comes before the count of errors, so only one of the two banners is shown.
  const errorText = useErrorText();
  if (failure === undefined) return <FormErrorBanner count={errors.size} testId="form-error-summary" />;
  return <Banner tone="danger" message={errorText(failure, saveFailed)} testId="intake-failure" />;
}
