import { type Text, text } from '#core/l10n/text.ts';

const fullBalance = text('Reste total', 'Full balance', 'كامل الباقي');
const half = text('50 %', '50%', '50%');

/** An amount to choose with one tap. Round amounts have no label. */
export interface QuickAmount {
  readonly amount: number;
  readonly label: Text | undefined;
}

/** Likely amounts for a balance, in centimes: all of it, half of it in whole dinars, and common banknotes. */
export function quickAmounts(balance: number): QuickAmount[] {
  const halfInDinars = Math.ceil(Math.ceil(balance / 2) / 100) * 100;
  const candidates = [
    { amount: balance, label: fullBalance },
    { amount: balance >= 2 ? halfInDinars : 0, label: half },
    ...[100_000, 200_000, 500_000].map((amount) => ({ amount, label: undefined })),
  ];
  const isFirst = ({ amount }: QuickAmount, index: number) =>
    candidates.findIndex((other) => other.amount === amount) === index;
  return candidates.filter((candidate, index) => candidate.amount > 0 && isFirst(candidate, index));
}
