import { isPlain } from '#core/data/same-value.ts';

/** A form's values without those at the given paths, such as `password` or `devices.0.secretValue`. */
export function withoutSecrets<T>(values: T, secrets: ReadonlySet<string>, path = ''): T {
  const inner = ([name, value]: [string, unknown]) =>
    secrets.has(path + name) ? '' : withoutSecrets(value, secrets, `${path}${name}.`);
  if (Array.isArray(values)) return values.map((value, index) => inner([String(index), value])) as T;
  if (!isPlain(values)) return values;
  return Object.fromEntries(Object.entries(values).map((entry) => [entry[0], inner(entry)])) as T;
}
