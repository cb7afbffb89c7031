import { firstRows } from '#core/l10n/counts/rows.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { DataList } from '#core/ui/list/data-list.tsx';
import { ImportTotals } from '../import-totals.tsx';
import type { ImportInUse } from '../use-import.ts';
import { RowCard } from './row-card.tsx';
import { rowColumns } from './row-columns.tsx';

/** What the check found, before anything is written. */
export function PreviewStep({ wizard: { job, choices, rows = [] } }: { wizard: ImportInUse }) {
  const t = useText();
  const isPhone = useFormFactor() === 'phone';
  if (!job || !choices) return null;
  // As in the file, which people have open beside it.
  const fields = job.headers.flatMap(({ name }) => choices.mapping[name] ?? []);
  const problems = rows.map(({ errors }) => Object.values(errors).flat().length);
  // All that is wrong with a row can be read, each in a line of its own.
  const rowHeight = Math.max(56, 16 + 20 * Math.max(...problems));
  return (
    <>
      <ImportTotals job={job} totals={['valid', 'errors', 'duplicates']} />
      <Section title={t(firstRows, { count: rows.length, n: rows.length })} open={isPhone}>
        <DataList
          rows={rows}
          rowId={({ row }) => String(row)}
          columns={rowColumns(job.type, fields)}
          card={(row) => <RowCard row={row} type={job.type} fields={fields} />}
          rowHeight={rowHeight}
          embedded
          testId="import-preview"
        />
      </Section>
    </>
  );
}
