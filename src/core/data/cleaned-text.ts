import { withoutMarks } from '#core/l10n/isolate.ts';

/**
 * A text from outside, without the invisible characters that a search would stumble over, such as the direction marks that
 * messengers add. It may have been typed, pasted, scanned or read from a file.
 */
export function cleanedText(text: string): string {
  return withoutMarks(text)
    .normalize('NFC')
    .replace(/\r\n?/g, '\n')
    .replace(/[^\P{Cc}\n\t]|[\u00ad\u200b\u2060\ufeff\ufffe\uffff]/gu, '');
}
