/*
 * Fills a new shop's device categories and common problems from the sample catalogue. Categories
 * are created first, because a problem may refer to the id of one.
 */
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { type CategoryKey, categories, problems } from '../../sample/year/catalogue.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

/** Lets a new shop take devices in from its first minute: it repairs what the sample shop does, until it says otherwise. */
export async function addUsualRepairs(shop: ShopWriter): Promise<void> {
  const ids: Partial<Record<CategoryKey, string>> = {};
  for (const [sortOrder, key] of (Object.keys(categories) as CategoryKey[]).entries()) {
    ids[key] = await shop.create(deviceCategories, { ...categoryValues(key), sortOrder });
  }
  for (const [sortOrder, { label, of }] of problems.entries()) {
    // Only a problem with exactly one category is linked to it. One that lists two gets null, as
    // the row has room for a single id.
    const deviceCategoryId = of.length === 1 ? ids[of[0]!] : null;
    const words = { label: label.fr, labelI18n: JSON.stringify(label) };
    await shop.create(commonProblems, { ...words, deviceCategoryId, sortOrder });
  }
}

export function categoryValues(key: CategoryKey) {
  // The catalogue's fee is stored times 100: 500 becomes 50000.
  const { name, icon, warrantyDays, diagnosisFee } = categories[key];
  return {
    name: name.fr,
    nameI18n: JSON.stringify(name),
    icon,
    presetKey: key,
    defaultWarrantyDays: warrantyDays,
    defaultDiagnosisFee: diagnosisFee * 100,
  };
}
