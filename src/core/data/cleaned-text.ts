import { withoutMarks } from '#core/l10n/isolate.ts';

/**
 * A text that comes in from outside, typed, pasted, scanned or read from a file, without what nobody sees of it: the
 * direction marks that messengers add, say. With them, nothing that is typed would find a name again.
 */
export function cleanedText(text: string): string {
  return withoutMarks(text)
    .replace(/\r\n?/g, '\n')
    .replace(/[^\P{Cc}\n\t]|[\u00ad\u200b\u2060\ufeff\ufffe\uffff]/gu, '');
}
