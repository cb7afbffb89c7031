/*
 * Writes the device categories, labour prices and common faults on the shop's first day, and keeps
 * the ids of categories and faults so that repairs and quotes can refer to them. It also makes
 * tracking tokens from the book's random source, so a seed gives the same tokens again.
 */
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { laborPriceList } from '#core/db/tables/labor-price-list.ts';
import { categoryValues } from '../../onboarding/presets.ts';
import { type CategoryKey, categories, type Problem, problems } from './catalogue.ts';
import type { YearBook } from './year-book.ts';

const alphabet = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';

/** The shop's categories of devices, common faults and labour prices. */
export class PriceList {
  readonly categoryIds: Readonly<Record<CategoryKey, string>>;
  readonly problemIds: ReadonlyMap<Problem, string>;
  readonly #book: YearBook;

  constructor(book: YearBook, since: number) {
    this.#book = book;
    const keys = Object.keys(categories) as CategoryKey[];
    const ids = keys.map((key, sortOrder) => [
      key,
      book.add(deviceCategories, since, { ...categoryValues(key), sortOrder }),
    ]);
    // Must be set before the problems are added, because their rows look up category ids here.
    this.categoryIds = Object.fromEntries(ids);
    this.problemIds = new Map(
      problems.map((problem, sortOrder) => {
        const { label, of, repair, labor, weight } = problem;
        // A fault is tied to a category only if it occurs in just one; otherwise the column stays
        // null.
        const only = of.length === 1 ? this.categoryIds[of[0]!] : null;
        // Each category gets its own price row: a fault that fits three categories gives three.
        for (const key of of) {
          const price = { repairLabel: repair, price: labor * 100 };
          book.add(laborPriceList, since, { ...price, deviceCategoryId: this.categoryIds[key] });
        }
        const words = { label: label.fr, labelI18n: JSON.stringify(label) };
        const place = { deviceCategoryId: only, usageCount: weight * 20, sortOrder };
        return [problem, book.add(commonProblems, since, { ...words, ...place })];
      }),
    );
  }

  /** The secret part of a repair's tracking link. */
  token(): string {
    return Array.from({ length: 22 }, () => alphabet[this.#book.random.below(alphabet.length)]).join('');
  }
}
