/*
 * Shows the bar below the preview, with a button that starts the import and one that leads back to
 * the columns. The label carries the number of valid rows from the job's totals.
 */
import { importValidRows } from '#core/l10n/counts/rows.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { FormActionBar } from '#core/ui/form/form-action-bar.tsx';
import * as texts from '../../texts.ts';
import type { ImportInUse } from '../use-import.ts';

/** Imports the valid rows, or returns to the columns. */
export function PreviewButtons({ wizard: { job, busy, run, backToColumns } }: { wizard: ImportInUse }) {
  const t = useText();
  const format = useFormats();
  // Two defaults work together: without a job or without a valid total, the count is 0. The button
  // then gets no onPress, so an import with nothing to import cannot be started.
  const { valid = 0 } = job?.totals ?? {};
  return (
    <FormActionBar
      label={t(importValidRows, { count: valid, n: format.quantity(valid) })}
      intent="positive"
      onPress={valid > 0 ? run : undefined}
      loading={busy}
      testId="import-run"
      secondary={
        <IntentButton
          label={t(texts.back)}
          intent="neutral"
          variant="outline"
          onPress={busy ? undefined : backToColumns}
          testId="import-back"
        />
      }
    />
  );
}
