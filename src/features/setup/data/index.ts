// For the data and screens of other features, and for the server. No screen loads with it.

// Also used by the server.

export { defaultConditions, languagesOfOwn } from './default-conditions.ts';
export { type OnboardingStep, onboardingStep, onboardingSteps, receiptSizes } from './steps.ts';
