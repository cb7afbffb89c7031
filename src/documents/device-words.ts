import {
  accessories,
  type CheckResult,
  checkResults,
  deviceConditions,
  functionalChecks,
} from '#core/codes/devices.ts';
import { nameOfCode } from '#core/data/codes.ts';
import type { JsonObject } from '#core/data/json.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { DocumentTexts } from './document-texts.ts';

// How documents describe devices.

/** `Samsung A52 · Noir`, or the kind of device if its brand is unknown. */
export function deviceLabel(
  { brand, model, color }: { brand: string | null; model: string | null; color: string | null },
  category: string | null | undefined,
): string {
  const make = joined([brand, model], ' ') || category;
  return joined([make, color], ' · ');
}

function joined(words: readonly (string | null | undefined)[], between: string): string {
  return words
    .map((word) => word?.trim())
    .filter(Boolean)
    .join(between);
}

export function accessoryWords(t: DocumentTexts, codes: readonly string[]): string {
  return t.list(codes.map((code) => nameOfCode(t.join, accessories, code)));
}

/** The condition of a device: the chosen entries, then the typed note. */
export function conditionWords(t: DocumentTexts, codes: readonly string[], note?: string | null): string {
  return joined([t.list(codes.map((code) => nameOfCode(t.join, deviceConditions, code))), note], ' — ');
}

const results: Readonly<Record<CheckResult, Text>> = {
  ok: text('OK', 'OK', 'سليم'),
  fail: text('KO', 'FAIL', 'معطّل'),
  not_tested: text('—', '—', '—'),
};

/** `Tactile : OK · Affichage : KO`. Empty if nothing was tested. */
export function checkWords(t: DocumentTexts, checks: JsonObject): string {
  return functionalChecks.all
    .flatMap((check) => {
      const result = checkResults.read(checks[check]);
      if (!result) return [];
      // Keeps a test and its result on the same line.
      return labelled(t, functionalChecks.labels[check], t.join(results[result])).replaceAll(' ', '\u00a0');
    })
    .join(' · ');
}

/** `État : Rayures`. Undefined if there are no words. */
export function labelled(t: DocumentTexts, label: Text, words: string | null | undefined): string {
  return words ? `${t.join(label)}\u00a0: ${t.inOrder(words)}` : '';
}
