type Said<T> = { readonly [Field in keyof T]?: NonNullable<T[Field]> };

/** Removes empty values, so that an empty cell leaves the stored value as it is. */
export function whatIsSaid<T extends object>(values: T): Said<T> {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value !== null)) as Said<T>;
}
