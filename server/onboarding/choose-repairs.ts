import { sql } from '#core/db/sql.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { categoryValues, presets, problemsOf } from './presets.ts';

/**
 * Sets which kinds of devices a shop repairs, and adds their usual faults. Categories that the shop has changed stay
 * changed. Those that it no longer repairs are hidden but kept, because older repairs refer to them.
 */
export async function chooseRepairs(
  shop: ShopWriter,
  chosen: readonly string[] = Object.keys(presets),
): Promise<void> {
  const known = await shop.find(deviceCategories, sql`preset_key IS NOT NULL`);
  for (const [sortOrder, key] of Object.keys(presets).entries()) {
    const isActive = chosen.includes(key);
    const category = known.find(({ presetKey }) => presetKey === key);
    if (category) await shop.updateIfChanged(deviceCategories, category, { isActive });
    else if (isActive) await addCategory(shop, key, sortOrder);
  }
}

/** The kinds of devices that a shop repairs now. */
export async function chosenRepairs(shop: ShopWriter): Promise<string[]> {
  const active = await shop.find(deviceCategories, sql`preset_key IS NOT NULL AND is_active`);
  return Object.keys(presets).filter((key) => active.some(({ presetKey }) => presetKey === key));
}

async function addCategory(shop: ShopWriter, key: string, sortOrder: number): Promise<void> {
  const deviceCategoryId = await shop.create(deviceCategories, { ...categoryValues(key), sortOrder });
  for (const [place, label] of problemsOf(key).entries()) {
    const words = { label: label.fr, labelI18n: JSON.stringify(label) };
    await shop.create(commonProblems, { ...words, deviceCategoryId, sortOrder: place });
  }
}
