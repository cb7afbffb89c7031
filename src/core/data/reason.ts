import { text } from '#core/l10n/text.ts';
import { textLimits } from './text-limits.ts';

const SHORTEST = 3;

export const reasonMissing = text(
  'Indiquez un motif (au moins 3 caractères).',
  'Give a reason (at least 3 characters).',
  'اذكر سببًا (3 أحرف على الأقل).',
);

/** Whether a text says why something was done. Forms ask `wrongReason`, which also finds the words for what is wrong. */
export function isReason(written: string, most: number = textLimits.reason): boolean {
  const { length } = written.trim();
  return length >= SHORTEST && length <= most;
}
