type Said<T> = { readonly [Field in keyof T]?: NonNullable<T[Field]> };

/** Only what a row says: an empty cell leaves a record as it is. */
export function whatIsSaid<T extends object>(values: T): Said<T> {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value !== null)) as Said<T>;
}
