import type { ReactNode } from 'react';
import type { Codes } from '#core/data/codes.ts';
import type { Translate } from '#core/l10n/text.ts';

/** An option of a field. */
export interface Option<T> {
  value: T;
  label: string;
  /** A smaller second line, in lists and next to radio buttons. */
  detail?: string | undefined;
  icon?: string;
  /** A picture between a radio button and its words, such as a person's. */
  picture?: ReactNode;
  disabled?: boolean;
  testId?: string;
}

/**
 * The options for a set of codes.
 *
 *     <ChipField options={codeOptions(t, cancelReasons, 'cancel-reason')} … />
 */
export function codeOptions<C extends string>(
  t: Translate,
  { all, labels }: Pick<Codes<C, unknown>, 'all' | 'labels'>,
  /** The beginning of each option's test id. */
  keyPrefix?: string,
): Option<C>[] {
  return all.map((value) => ({
    value,
    label: t(labels[value]),
    ...(keyPrefix !== undefined && { testId: `${keyPrefix}-${value}` }),
  }));
}

/**
 * The options for records with a name: suppliers, members, printers.
 *
 *     <SelectField options={[{ value: null, label: '—' }, ...namedOptions(suppliers)]} … />
 */
export function namedOptions(rows: readonly { id: string; name: string }[]): Option<string>[] {
  return rows.map(({ id, name }) => ({ value: id, label: name }));
}
