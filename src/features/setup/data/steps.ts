/** The steps of the set-up, in order. */
export const onboardingSteps = ['shop', 'activity', 'currency_documents', 'printing', 'team'] as const;

export type OnboardingStep = (typeof onboardingSteps)[number];

export function onboardingStep(code: unknown): OnboardingStep | undefined {
  return onboardingSteps.find((step) => step === code);
}

/** The paper for receipts. */
export const receiptSizes = ['58mm', '80mm', 'a4'] as const;

export type ReceiptSize = (typeof receiptSizes)[number];
