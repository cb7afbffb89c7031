import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Translate } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { Difference } from '../../data/differences.ts';
import { fieldCodes, fieldNames } from '../../field-names.ts';
import { onServer } from './texts.ts';

/** What somebody wrote here, over what stands on the server instead. */
export function DifferenceList({ differences }: { differences: readonly Difference[] }) {
  const t = useText();
  const format = useFormats();
  return differences.map((difference) => {
    const { id, record, field, given, standing } = difference;
    const written = (value: SqlValue) => inOwnDirection(writeValue(t, format, difference, value));
    return (
      <LabelValueRow
        key={id}
        label={joinFacts([t(fieldNames[field]!), record])}
        value={
          <>
            {written(given)}
            {standing !== null && <Note>{t(onServer, { value: written(standing) })}</Note>}
          </>
        }
      />
    );
  });
}

type Formats = ReturnType<typeof useFormats>;

function writeValue(t: Translate, format: Formats, { field, kind }: Difference, value: SqlValue): string {
  if (value === null) return '—';
  if (kind === 'money') return format.money(Number(value));
  if (kind === 'timestamp') return format.dateTime(Number(value));
  const label = fieldCodes[field]?.labels[String(value)];
  return label ? t(label) : String(value);
}
