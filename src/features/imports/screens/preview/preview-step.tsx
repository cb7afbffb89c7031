/*
 * Shows what the check found: the branch the data goes to, the totals, and the first rows with
 * their errors. The mapping decides which fields are shown, and the same list of fields feeds both
 * the table columns and the cards. Row height is worked out once for the whole list, from the row
 * with the most errors.
 */
import { firstRows } from '#core/l10n/counts/rows.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { branchNameProvider } from '#core/shop/branch-names.ts';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { DataList } from '#core/ui/list/data-list.tsx';
import * as texts from '../../texts.ts';
import { ImportTotals } from '../import-totals.tsx';
import type { ImportInUse } from '../use-import.ts';
import { RowCard } from './row-card.tsx';
import { rowColumns } from './row-columns.tsx';

/** The result of the check, before anything is imported. */
export function PreviewStep({ wizard: { job, choices, rows = [] } }: { wizard: ImportInUse }) {
  const t = useText();
  const isPhone = useFormFactor() === 'phone';
  // Hooks have to run in the same order on each render, so this one comes before the early return
  // and asks with null when there is no job.
  const branch = useWatch(branchNameProvider(job?.branchId ?? null)).data;
  if (!job || !choices) return null;
  // In the order of the file, which people may have open beside the app.
  const fields = job.headers.flatMap(({ name }) => choices.mapping[name] ?? []);
  // Counts error codes, not fields: two codes for one field and one for another make 3, which
  // gives a height of 16 + 60 = 76. Up to two errors fit the minimum of 56. With no rows, the
  // inner maximum is negative infinity and 56 wins.
  const problems = rows.map(({ errors }) => Object.values(errors).flat().length);
  // High enough for the row with the most errors, one in each line.
  const rowHeight = Math.max(56, 16 + 20 * Math.max(...problems));
  // The note needs both a sentence for this type of import and a branch name that has loaded.
  const goesTo = texts.goesToBranch[job.type];
  return (
    <>
      {branch && goesTo && (
        <Note size="m" testId="import-branch">
          {t(goesTo, { branch: inOwnDirection(branch) })}
        </Note>
      )}
      <ImportTotals job={job} totals={['valid', 'errors', 'duplicates']} />
      <Section title={t(firstRows, { count: rows.length, n: rows.length })} open={isPhone}>
        <DataList
          rows={rows}
          rowId={({ row }) => String(row)}
          columns={rowColumns(job.type, fields, rows)}
          card={(row) => <RowCard row={row} type={job.type} fields={fields} />}
          rowHeight={rowHeight}
          embedded
          testId="import-preview"
        />
      </Section>
    </>
  );
}
