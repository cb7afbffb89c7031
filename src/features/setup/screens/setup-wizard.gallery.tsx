/*
 * Shows the set-up wizard in the gallery, once for each step and once for the closing page. Each
 * sample runs the real screen in its own app, with the permissions and the progress replaced by
 * fixed values.
 */
import type { Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { onboardingProgressProvider, readOnboarding } from '../data/onboarding.ts';
import { onboardingSteps } from '../data/steps.ts';
import { ShopSetupWizardScreen } from './shop-setup-wizard-screen.tsx';

/**
 * Written in the server's format and read by `readOnboarding`, so the samples get the same kind of
 * state as the app. `completed_at` has to be set, or the sample without a step would not show the
 * closing page.
 */
const state = readOnboarding({
  data: {
    completed_at: '2026-03-01T09:00:00Z',
    values: {
      shop: { 'shop.name': 'Atelier Benali', 'shop.wilaya': '16', 'shop.phones': ['+213550000101'] },
      activity: { presets: ['phone', 'tablet'] },
      currency_documents: { currency_locked: true },
    },
    presets: ['phone', 'tablet', 'laptop', 'console', 'watch', 'tv'].map((key) => ({
      key,
      problems: 7,
      default_warranty_days: 90,
    })),
  },
});

/**
 * Without this permission, each sample would show the refusal instead of the wizard.
 */
const owner = [
  override(currentPermissionsProvider, () => new Set<Permission>(['settings.manage'])),
  override(onboardingProgressProvider, async () => state),
];

/** All steps, and the last page. */
export function SetupWizardGallery() {
  return [...onboardingSteps, undefined].map((step) => (
    <Sample key={step ?? 'ready'} name={step ?? 'ready'} wide>
      <Screen height={800}>
        <SampleApp overrides={owner}>
          <ShopSetupWizardScreen step={step} />
        </SampleApp>
      </Screen>
    </Sample>
  ));
}
