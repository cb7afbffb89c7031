import type { OnboardingStep } from './data/steps.ts';

/** The set-up where it was left, or one of its steps. */
export const setupPath = (step?: OnboardingStep) => (step ? `/setup?step=${step}` : '/setup');
