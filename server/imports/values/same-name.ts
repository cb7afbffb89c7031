import { normaliseSearchName } from '#core/data/search-name.ts';

/** What two ways to write the same name have in common: `Réf. (SKU)` and `ref sku`. */
export function sameName(name: string): string {
  return normaliseSearchName(name)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}
