import { type ReactNode, useEffect, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { next } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { FormErrorBanner } from '#core/ui/feedback/form-error-banner.tsx';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import type { AnyForm } from '#core/ui/form/any-form.ts';
import { useLeaveGuard } from '#core/ui/form/use-leave-guard.ts';
import { SubmitButton } from '#features/sign-in/index.ts';
import { onboardingSteps } from '../data/steps.ts';
import * as texts from '../texts.ts';
import styles from './step-page.module.css';
import type { StepInUse } from './use-step.ts';

/** The frame around each step, with the progress and the buttons. */
export function StepPage({
  step,
  form,
  skip,
  children,
}: Pick<StepInUse<object>, 'step' | 'skip'> & { form: AnyForm; children: ReactNode }) {
  const t = useText();
  const navigator = useNavigator();
  const subtitle = texts.subtitles[step];
  const place = onboardingSteps.indexOf(step) + 1;
  const count = onboardingSteps.length;
  const howFar = t(texts.stepCount, { step: place, count });
  const { interrupt, isSaving } = form;
  const leave = useLeaveGuard(form.dirty, navigator.pop, { interrupt, isSaving });
  const top = useRef<HTMLDivElement>(null);
  // The pressed button is gone, so the focus moves to the top of the new step, for keyboards and screen readers.
  useEffect(() => top.current?.focus({ preventScroll: true }), []);
  return (
    <AuthLayout
      title={t(texts.titles[step])}
      {...(subtitle && { subtitle: t(subtitle) })}
      actions={
        <div className={styles.onward}>
          <StepMessages form={form} skipped={skip.failure} />
          <SubmitButton label={t(place < count ? next : texts.finish)} form={form} testId="setup.next" />
        </div>
      }
      secondary={
        <div className={styles.others}>
          <IntentButton
            label={t(texts.skip)}
            variant="transparent"
            loading={skip.busy}
            {...(!form.busy && { onPress: skip.run })}
            testId="setup.skip"
          />
          <IntentButton
            label={t(texts.finishLater)}
            variant="transparent"
            // Returns somebody who opened a single step to where they came from.
            onPress={() => (navigator.canPop ? leave() : navigator.go('/'))}
            testId="setup.later"
          />
        </div>
      }
    >
      <div ref={top} className={styles.progress} tabIndex={-1}>
        <p>{howFar}</p>
        <ProgressBar label={howFar} value={place / count} />
      </div>
      {children}
    </AuthLayout>
  );
}

/**
 * Errors beside the button, which stay visible on long pages. Fields show their own errors, so these are only counted
 * here.
 */
function StepMessages({ form, skipped }: { form: AnyForm; skipped: string | undefined }) {
  const { failure, problems, others } = form.messages();
  return (
    <>
      <FormErrorBanner count={problems > 1 ? problems : 0} messages={others} testId="form-error-summary" />
      <AuthErrorText text={failure ?? skipped} />
    </>
  );
}
