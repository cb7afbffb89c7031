/*
 * Shows a running import with its progress, and an ended one with its outcome, totals and next
 * actions. ResultStep chooses between the two by the status of the job. The actions to undo and to
 * start anew come from the wizard, while the file of refused rows is fetched here and handed to
 * the device.
 */
import { mdiDownload } from '@mdi/js';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner, type BannerTone } from '#core/ui/feedback/banner.tsx';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { importApiProvider } from '../../data/import-api.ts';
import type { ImportJob } from '../../data/import-job.ts';
import { undoableUntil } from '../../data/import-work.ts';
import * as texts from '../../texts.ts';
import { ImportTotals } from '../import-totals.tsx';
import type { ImportInUse } from '../use-import.ts';

/**
 * Taken from the texts, so an outcome added there also demands a tone in the record below.
 */
type Outcome = keyof typeof texts.outcomes;

const tones: Readonly<Record<Outcome, BannerTone>> = {
  completed: 'success',
  failed: 'danger',
  cancelled: 'info',
  undone: 'success',
};

/** The progress of an import, and then its result. */
export function ResultStep({ wizard }: { wizard: ImportInUse }) {
  const { job } = wizard;
  if (!job) return null;
  // The cast is not checked at run time. It relies on this step being shown only for a running job
  // or one whose status is a key of outcomes; another status would find neither a tone nor a
  // message.
  return job.status === 'running' ? (
    <Running job={job} />
  ) : (
    <Result wizard={wizard} job={job} outcome={job.status as Outcome} />
  );
}

function Running({ job: { totals } }: { job: ImportJob }) {
  const t = useText();
  const format = useFormats();
  // Totals may be missing, and then count as 0. With 200 rows and 50 processed, the bar gets 0.25.
  // With no rows it gets undefined instead of a division by zero.
  const { rows = 0, processed = 0 } = totals;
  // The same sentence serves as the label of the bar and as the visible text, so both report the
  // same numbers.
  const progress = t(texts.progress, { rows: format.quantity(rows), processed: format.quantity(processed) });
  return (
    <Section testId="import-running">
      <Stack>
        <ProgressBar label={progress} value={rows < 1 ? undefined : processed / rows} />
        <p>{progress}</p>
        <Note>{t(texts.mayLeave)}</Note>
      </Stack>
    </Section>
  );
}

interface ResultProps {
  wizard: ImportInUse;
  /**
   * Passed beside the wizard because ResultStep has already ruled out a missing job, which the
   * type of wizard.job still allows.
   */
  job: ImportJob;
  outcome: Outcome;
}

function Result({ wizard: { busy, isUndoing, undo, restart }, job, outcome }: ResultProps) {
  const t = useText();
  const format = useFormats();
  // Rows that an undo left in place. They get a sentence of their own, but only after an undo and
  // only if there are some.
  const { kept = 0 } = job.totals;
  // While an undo is under way there is no date, so the note about the time left disappears
  // together with the undo button. A new import cannot be started in that time either, as restart
  // is withheld until the undo is over.
  const until = isUndoing ? undefined : undoableUntil(job);
  // Failed imports show the same totals as completed ones, since rows may have been written before
  // the failure. An undone import shows what was reverted and kept instead, and a cancelled one
  // shows no totals.
  return (
    <Stack gap={4} testId="import-summary">
      <Banner tone={tones[outcome]} message={t(texts.outcomes[outcome])} />
      {(outcome === 'completed' || outcome === 'failed') && (
        <ImportTotals job={job} totals={['created', 'updated', 'skipped', 'errors']} />
      )}
      {outcome === 'undone' && <ImportTotals job={job} totals={['reverted', 'kept']} />}
      {outcome === 'undone' && kept > 0 && (
        <Note size="m">{t(texts.keptRows, { kept: format.quantity(kept) })}</Note>
      )}
      {isUndoing && <Note size="m">{t(texts.undoing)}</Note>}
      <Row>
        {job.hasErrorsFile && <RefusedRows job={job} />}
        {job.canBeUndone && !isUndoing && (
          <IntentButton
            label={t(texts.undoImport)}
            intent="warning"
            variant="outline"
            onPress={busy ? undefined : undo}
            testId="import-undo"
          />
        )}
        <IntentButton
          label={t(texts.newImport)}
          onPress={isUndoing ? undefined : restart}
          testId="import-restart"
        />
      </Row>
      {until !== undefined && <Note>{t(texts.undoWindow, { date: format.date(until) })}</Note>}
    </Stack>
  );
}

function RefusedRows({ job }: { job: ImportJob }) {
  const t = useText();
  const container = useContainer();
  // The file is requested only on a press, and delivered once it has arrived. The busy flag of the
  // action covers both steps, so the button shows that it is loading until the file has been
  // handed over.
  const download = useAction(async () => {
    const file = await container.read(importApiProvider).refusedRows(job);
    await container.read(deliverFileProvider)(file);
  });
  return (
    <IntentButton
      label={t(texts.downloadErrors)}
      icon={mdiDownload}
      intent="neutral"
      variant="outline"
      loading={download.busy}
      onPress={download.run}
      testId="import-errors-file"
    />
  );
}
