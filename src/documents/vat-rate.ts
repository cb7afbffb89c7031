import { formatPercent } from '#core/money/percent.ts';
import type { DocumentTexts } from './document-texts.ts';
import { tax } from './texts.ts';

/** `TVA 19 %`, of a rate in basis points. */
export function vatLabel(t: DocumentTexts, rateBp: number): string {
  return t.join(tax, { rate: formatPercent(rateBp, 'fr', { bare: true }) });
}
