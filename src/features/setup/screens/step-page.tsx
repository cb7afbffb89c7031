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
import { SubmitButton } from '#features/sign-in/index.ts';
import { onboardingSteps } from '../data/steps.ts';
import * as texts from '../texts.ts';
import styles from './step-page.module.css';
import type { StepInUse } from './use-step.ts';

/** The frame of each page of the set-up: how far one has come, and the ways on. */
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
  const top = useRef<HTMLDivElement>(null);
  // The button that was pressed is gone: whoever uses the keyboard, or listens, goes on from here.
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
            // Who came for one step goes back to where they were.
            onPress={() => (navigator.canPop ? navigator.pop() : navigator.go('/'))}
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

/** Stands by the button, in sight however long the page is. Fields tell their own problems; several are counted. */
function StepMessages({ form, skipped }: { form: AnyForm; skipped: string | undefined }) {
  const { failure, problems, others } = form.messages();
  return (
    <>
      <FormErrorBanner count={problems > 1 ? problems : 0} messages={others} testId="form-error-summary" />
      <AuthErrorText text={failure ?? skipped} />
    </>
  );
}
