import type { OnboardingStep } from './data/steps.ts';

/** The address of the set-up, or of one of its steps. Without a step, it continues where it was left. */
export const setupPath = (step?: OnboardingStep) => (step ? `/setup?step=${step}` : '/setup');
