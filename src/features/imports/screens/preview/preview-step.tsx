import { firstRows } from '#core/l10n/counts/rows.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { DataList } from '#core/ui/list/data-list.tsx';
import { ImportTotals } from '../import-totals.tsx';
import type { ImportInUse } from '../use-import.ts';
import { RowCard } from './row-card.tsx';
import { rowColumns } from './row-columns.tsx';

/** The result of the check, before anything is imported. */
export function PreviewStep({ wizard: { job, choices, rows = [] } }: { wizard: ImportInUse }) {
  const t = useText();
  const isPhone = useFormFactor() === 'phone';
  if (!job || !choices) return null;
  // In the order of the file, which people may have open beside the app.
  const fields = job.headers.flatMap(({ name }) => choices.mapping[name] ?? []);
  const problems = rows.map(({ errors }) => Object.values(errors).flat().length);
  // High enough for the row with the most errors, one in each line.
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
