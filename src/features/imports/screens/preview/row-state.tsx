/*
 * Turns the errors of a checked row into one line of readable problems, or a short word if there
 * are none.
 */
import { type ImportType, importRowErrors } from '#core/codes/imports.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { fieldLabel, type ImportRow } from '../../data/import-job.ts';
import * as texts from '../../texts.ts';

export function RowState({ row: { errors }, type }: { row: ImportRow; type: ImportType }) {
  const t = useText();
  // Errors are grouped by field, so they are flattened to one entry per code: two codes for one
  // field give two entries, each with the field's label in front.
  const problems = Object.entries(errors).flatMap(([field, codes]) =>
    codes.map((code) =>
      t(labelled, {
        label: fieldLabel(type, field),
        value: importRowErrors.labels[importRowErrors.read(code)],
      }),
    ),
  );
  if (problems.length === 0) return t(texts.ok);
  return (
    <Note tone="danger">
      <FactLine>{joinFacts(problems)}</FactLine>
    </Note>
  );
}
