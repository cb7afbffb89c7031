import { normaliseSearchName } from '#core/data/search-name.ts';

/** Makes different spellings of a name equal: `Réf. (SKU)` and `ref sku`. */
export function sameName(name: string): string {
  return normaliseSearchName(name)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}
