/*
 * Lays out the mapping step: the file chooser, two possible warnings about the file, the list of
 * columns and the question about duplicates. The job says what was found in the file, and choices
 * holds what the member decided. Changes go through decide with just the part that changed, and
 * the new choices come back through the wizard.
 */
import { duplicateStrategies } from '#core/codes/imports.ts';
import { inOwnDirection, listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { mapColumn } from '../../data/import-work.ts';
import * as texts from '../../texts.ts';
import { FileChooser } from '../file/file-chooser.tsx';
import type { ImportInUse } from '../use-import.ts';
import { ColumnField } from './column-field.tsx';

/** Matches columns to fields, and decides what to do with rows that already exist in the shop. */
export function ColumnsStep({ wizard }: { wizard: ImportInUse }) {
  return (
    <>
      <FileChooser wizard={wizard} />
      <SameFile wizard={wizard} />
      <UnreadSheets wizard={wizard} />
      <Columns wizard={wizard} />
      <Duplicates wizard={wizard} />
    </>
  );
}

function SameFile({ wizard: { job } }: { wizard: ImportInUse }) {
  const t = useText();
  const format = useFormats();
  // This test covers both a missing job and a job without such a date.
  if (job?.sameFileImportedAt === undefined) return null;
  const date = format.date(job.sameFileImportedAt);
  return <Banner tone="warning" message={t(texts.sameFile, { date })} testId="import-same-file" />;
}

function UnreadSheets({ wizard: { job } }: { wizard: ImportInUse }) {
  const t = useText();
  // A missing job and an empty list both end here. The names come from the file, so each one is
  // set in its own direction before they are joined into a sentence.
  if (!job?.unreadSheets.length) return null;
  const names = listed(job.unreadSheets.map(inOwnDirection));
  return <Banner tone="warning" message={t(texts.unreadSheets, { names })} testId="import-unread-sheets" />;
}

function Columns({ wizard: { job, choices, decide } }: { wizard: ImportInUse }) {
  const t = useText();
  if (!job || !choices) return null;
  // A header without an entry falls back to an empty string, which is the value of the option that
  // leaves a column out. On a change, mapColumn gets the whole mapping, not just the one entry,
  // and its result replaces the mapping.
  const { mapping } = choices;
  return (
    <Section title={t(texts.columns)}>
      <Stack gap={5} as="ul">
        {job.headers.map((header) => (
          <ColumnField
            key={header.name}
            header={header}
            job={job}
            value={mapping[header.name] ?? ''}
            onChange={(field) => decide({ mapping: mapColumn(mapping, header.name, field) })}
          />
        ))}
      </Stack>
    </Section>
  );
}

function Duplicates({ wizard: { job, choices, decide } }: { wizard: ImportInUse }) {
  const t = useText();
  if (!job || !choices) return null;
  // Both fields are locked during a check, so the choices on screen stay those the check began
  // with. The options take everything from duplicateStrategies except the list in all, which the
  // job supplies. The question about quantities appears only for parts with the update strategy.
  const isChecking = job.status === 'validating';
  return (
    <Section>
      <RadioGroup
        label={t(texts.duplicatesQuestions[job.type])}
        value={choices.duplicates}
        onChange={(duplicates) => decide({ duplicates })}
        options={codeOptions(t, { ...duplicateStrategies, all: job.strategies }, 'import-strategy')}
        disabled={isChecking}
      />
      {job.type === 'parts' && choices.duplicates === 'update' && (
        <Checkbox
          label={t(texts.updateQuantities)}
          checked={choices.updatesQuantities}
          onChange={(updatesQuantities) => decide({ updatesQuantities })}
          disabled={isChecking}
          testId="import-update-quantities"
        />
      )}
    </Section>
  );
}
