import { newId } from '#core/data/new-id.ts';
import { sameValue } from '#core/data/same-value.ts';

/** Gives the same values the same id until they are saved, so that a repetition after a lost answer counts once. */
export class SaveIds<T> {
  #tried: readonly { readonly values: T; readonly id: string }[];

  constructor(tried: SaveIds<T>['tried'] = []) {
    this.#tried = tried;
  }

  /** The values that already have an id. */
  get tried(): readonly { readonly values: T; readonly id: string }[] {
    return this.#tried;
  }

  idOf(values: T): string {
    const tried = this.#tried.find((attempt) => sameValue(attempt.values, values));
    if (tried) return tried.id;
    const id = newId();
    this.#tried = [...this.#tried, { values, id }];
    return id;
  }

  saved(): void {
    this.#tried = [];
  }
}
