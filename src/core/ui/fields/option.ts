import type { ReactNode } from 'react';
import type { Codes } from '#core/data/codes.ts';
import type { Translate } from '#core/l10n/text.ts';

/** One of the things that a choice field offers. */
export interface Option<T> {
  value: T;
  label: string;
  /** A second line in smaller letters, in lists and beside radio buttons. */
  detail?: string | undefined;
  icon?: string;
  /** Stands between a radio button and its words: somebody's picture. */
  picture?: ReactNode;
  disabled?: boolean;
  testId?: string;
}

/**
 * The codes of a set as a field offers them.
 *
 *     <ChipField options={codeOptions(t, cancelReasons, 'cancel-reason')} … />
 */
export function codeOptions<C extends string>(
  t: Translate,
  { all, labels }: Pick<Codes<C, unknown>, 'all' | 'labels'>,
  /** Begins the test id of each. */
  keyPrefix?: string,
): Option<C>[] {
  return all.map((value) => ({
    value,
    label: t(labels[value]),
    ...(keyPrefix !== undefined && { testId: `${keyPrefix}-${value}` }),
  }));
}

/**
 * What has a name as a field offers it: suppliers, members, printers.
 *
 *     <SelectField options={[{ value: null, label: '—' }, ...namedOptions(suppliers)]} … />
 */
export function namedOptions(rows: readonly { id: string; name: string }[]): Option<string>[] {
  return rows.map(({ id, name }) => ({ value: id, label: name }));
}
