/*
 * Guards the set-up and loads its progress before the wizard starts. The outer component checks
 * the permission, and the inner one watches the progress and shows the wizard, a placeholder or an
 * error with a retry. The step in the address chooses where the wizard begins; after that, the
 * wizard moves on by its own state, and the address stays the same.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { onboardingProgressProvider } from '../data/onboarding.ts';
import { onboardingStep } from '../data/steps.ts';
import * as texts from '../texts.ts';
import { SetupWizard } from './setup-wizard.tsx';

interface ShopSetupProps {
  step: string | undefined;
}

/** Asks new owners for everything the shop needs at first. All steps can be skipped. */
export function ShopSetupWizardScreen({ step }: ShopSetupProps) {
  const t = useText();
  // The progress is watched in a component of its own, so it is not requested here for people
  // without the permission.
  if (useWatch(currentPermissionsProvider).has('settings.manage')) return <ShopSetup step={step} />;
  return (
    <Page title={t(texts.titles.shop)}>
      <AccessDeniedView testId="setup-forbidden" />
    </Page>
  );
}

function ShopSetup({ step }: ShopSetupProps) {
  const t = useText();
  const errorText = useErrorText();
  const container = useContainer();
  const navigator = useNavigator();
  const progress = useWatch(onboardingProgressProvider);
  // Data is checked before the status, so the wizard stays in place whenever there is data, even
  // beside an error. This matters because each saved or skipped step refreshes the progress, and
  // removing the wizard would lose its current step. The wizard reads `first` only when it is
  // mounted, so the key starts it afresh when the address names another step.
  if (progress.data) return <SetupWizard key={step} state={progress.data} first={onboardingStep(step)} />;
  // Without data, each status other than an error counts as loading.
  if (progress.status !== 'error') {
    return (
      <AuthLayout title={t(texts.titles.shop)}>
        <Skeleton variant="list" count={5} testId="setup.loading" />
      </AuthLayout>
    );
  }
  // Reached only when loading failed and there is nothing to show. Besides trying again, people
  // can leave for the app, so a failing request does not hold them here.
  return (
    <AuthLayout
      title={t(texts.titles.shop)}
      subtitle={errorText(progress.error)}
      actions={
        <IntentButton
          size="xl"
          label={t(retry)}
          onPress={() => container.refresh(onboardingProgressProvider)}
          testId="setup.retry"
        />
      }
      secondary={
        <IntentButton
          label={t(texts.finishLater)}
          variant="transparent"
          onPress={() => navigator.go('/')}
          testId="setup.later"
        />
      }
    >
      {null}
    </AuthLayout>
  );
}
