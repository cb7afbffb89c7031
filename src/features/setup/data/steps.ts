/** What a new shop is asked, in this order. */
export const onboardingSteps = ['shop', 'activity', 'currency_documents', 'printing', 'team'] as const;

export type OnboardingStep = (typeof onboardingSteps)[number];

export function onboardingStep(code: unknown): OnboardingStep | undefined {
  return onboardingSteps.find((step) => step === code);
}

/** The paper of the printer that receipts come out of. */
export const receiptSizes = ['58mm', '80mm', 'a4'] as const;

export type ReceiptSize = (typeof receiptSizes)[number];
