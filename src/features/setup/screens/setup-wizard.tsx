import { type ComponentType, useState } from 'react';
import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { DeviceCategoryPreset, OnboardingState } from '../data/onboarding.ts';
import { type OnboardingStep, onboardingSteps } from '../data/steps.ts';
import { ActivityStep } from './activity-step.tsx';
import { DocumentsStep } from './documents-step.tsx';
import { PrintingStep } from './printing-step.tsx';
import { ReadyPage } from './ready-page.tsx';
import { ShopStep } from './shop-step.tsx';
import { TeamStep } from './team-step.tsx';

export interface StepProps {
  /** The shop's stored answers to this step, with the server's field names. */
  stored: JsonObject;
  presets: readonly DeviceCategoryPreset[];
  onDone: () => void;
}

const pages: Readonly<Record<OnboardingStep, ComponentType<StepProps>>> = {
  shop: ShopStep,
  activity: ActivityStep,
  currency_documents: DocumentsStep,
  printing: PrintingStep,
  team: TeamStep,
};

interface SetupWizardProps {
  state: OnboardingState;
  /** The first step to show. By default, the set-up continues where it was left. */
  first?: OnboardingStep | undefined;
}

/** Shows the steps one after another, and a last page that leads into the app. */
export function SetupWizard({ state, first }: SetupWizardProps) {
  const left = state.completedAt === undefined ? state.resumeStep : undefined;
  const [step, setStep] = useState(first ?? left);
  if (!step) return <ReadyPage />;
  const Page = pages[step];
  const [following] = onboardingSteps.slice(onboardingSteps.indexOf(step) + 1);
  return (
    <Page
      key={step}
      stored={objectOf(state.values[step])}
      presets={state.presets}
      onDone={() => setStep(following)}
    />
  );
}
