/*
 * Lists what the user entered beside what the server holds, grouped under the record that each
 * value belongs to. DifferenceList sorts and groups, and DifferenceRow writes both values in the
 * format of their field.
 */
import { groupBy } from '#core/data/group-by.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { fieldNames } from '#core/seen/field-names.ts';
import { writeFieldValue } from '#core/seen/write-field-value.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { Difference } from '../../data/differences.ts';
import styles from './difference-list.module.css';
import { onServer } from './texts.ts';

/** The refused values, each above the one in the shop. */
export function DifferenceList({ differences }: { differences: readonly Difference[] }) {
  // Differences that name no record of their own.
  const common = differences.filter(({ record }) => record === undefined);
  // These go first under an empty key, so that they head the list. This relies on groups coming
  // out in the order in which they first appear.
  const byRecord = groupBy(
    [...common, ...differences.filter(({ record }) => record)],
    ({ record }) => record ?? '',
  );
  // The group with the empty key gets no heading.
  return [...byRecord].map(([record, own]) => (
    <section key={record}>
      {record && <h3 className={styles.record}>{isolate(record)}</h3>}
      {own.map((difference) => (
        <DifferenceRow key={difference.id} difference={difference} />
      ))}
    </section>
  ));
}

function DifferenceRow({ difference }: { difference: Difference }) {
  const t = useText();
  const format = useFormats();
  // Every field that can differ needs an entry in fieldNames, because the label below assumes one.
  const { field, given, standing } = difference;
  // A standing value of null adds no note, but 0 or an empty text still does.
  const written = (value: SqlValue) => writeFieldValue(t, format, difference, value);
  return (
    <LabelValueRow
      label={t(fieldNames[field]!)}
      value={
        <>
          {written(given)}
          {standing !== null && <Note>{t(onServer, { value: written(standing) })}</Note>}
        </>
      }
    />
  );
}
