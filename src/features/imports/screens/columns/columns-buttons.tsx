/*
 * Fills the bar at the bottom of the column step. While the job is being checked it shows only a
 * spinner; otherwise it offers the check and a way to discard the import. Which fields still lack
 * a column is worked out again on each render from the job and the current mapping.
 */
import { listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { FormActionBar } from '#core/ui/form/form-action-bar.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { fieldLabel } from '../../data/import-job.ts';
import { missingFields } from '../../data/import-work.ts';
import * as texts from '../../texts.ts';
import type { ImportInUse } from '../use-import.ts';

/** Starts the check, once all required fields have a column. */
export function ColumnsButtons({ wizard }: { wizard: ImportInUse }) {
  const t = useText();
  const { job, choices, busy, check, discard } = wizard;
  if (!job || !choices) return null;
  if (job.status === 'validating') {
    const checking = (
      <Row testId="import-validating">
        <Spinner size={20} />
        {t(texts.checking)}
      </Row>
    );
    return <FormActionBar status={checking} />;
  }
  // One list drives both the button and the note. With two required fields unmapped, onPress is
  // undefined and the note names both; once the list is empty, check is passed on and the note
  // goes away.
  const missing = missingFields(job, choices.mapping).map((key) => t(fieldLabel(job.type, key)));
  return (
    <FormActionBar
      label={t(texts.checkFile)}
      onPress={missing.length === 0 ? check : undefined}
      loading={busy}
      testId="import-validate"
      secondary={
        <IntentButton
          label={t(texts.discard)}
          intent="neutral"
          variant="outline"
          onPress={busy ? undefined : discard}
          testId="import-cancel"
        />
      }
      message={
        missing.length > 0 && (
          <Note tone="danger" size="m" testId="import-missing">
            {t(texts.fieldsMissing, { labels: listed(missing) })}
          </Note>
        )
      }
    />
  );
}
