import { type Text, text } from '#core/l10n/text.ts';

export const MOST_REASON = 200;

const reasonMissing = text(
  'Indiquez un motif (au moins 3 caractères).',
  'Give a reason (at least 3 characters).',
  'اذكر سببًا (3 أحرف على الأقل).',
);

/** What is wrong with a typed reason. Reasons are required, so that refunds and write-offs can be explained later. */
export function reasonProblem(reason: string): Text | undefined {
  const { length } = reason.trim();
  return length < 3 || length > MOST_REASON ? reasonMissing : undefined;
}
