/*
 * Edits the promised date, the priority and the intake notes of a repair in one dialog. The
 * watched case supplies the starting values, the form keeps track of what was changed, and saving
 * passes those changes to editCase in a transaction. After that the dialog closes with true and a
 * message confirms it.
 */
import { type CasePriority, casePriorities } from '#core/codes/cases.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { tooLong } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { PromisedDate } from '../../components/promised-date.tsx';
import { caseDisplayReference } from '../../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { notChanged } from '../../data/edits/case-edit-refused.ts';
import { editCase } from '../../data/edits/edit-case.ts';
import * as texts from './texts.ts';

/** Changes what was agreed at the intake: the promised date, the priority and the notes. */
export const openEditCase = (container: Container, detail: CaseDetail) =>
  showModal<boolean>(container, <EditCaseDialog opened={detail} />);

function EditCaseDialog({ opened }: { opened: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  // The summary and the notes come from the same source, either the watched case or the one that
  // was opened, and are never mixed.
  const { summary, intakeNotes } = useWatch(caseDetailProvider(opened.summary.id)).data ?? opened;
  const { promisedAt, priority } = summary;
  // Missing notes become an empty string, as the text field and the length check work on text. The
  // key contains the case id, so the forms of two repairs are kept apart.
  const form = useForm(
    { promisedAt, priority, intakeNotes: intakeNotes ?? '' },
    {
      of: `edit-repair ${summary.id}`,
      // Only the notes are free text and can be too long; the date and the priority are chosen.
      check: (edit) => ({ intakeNotes: tooLong(edit.intakeNotes, textLimits.repair.notes) }),
      // Passes on the changes and not all the values, which is why the first parameter is ignored.
      // If only the priority was edited, the date and the notes that the form holds are not meant
      // to be written again.
      save: (_, { changes }) => container.read(syncWriterProvider).transaction(editCase, summary.id, changes),
      // Runs after a successful save. Closing with true is what tells the caller of openEditCase
      // that something was changed.
      done() {
        close(true);
        showSnack(container, t(texts.caseSaved));
      },
      failed: notChanged,
    },
  );
  // Saving stays off until something differs from the starting values. The date is wired by hand
  // through form.change, while the other two fields get their value and handlers from form.field.
  return (
    <FormDialog
      title={t(texts.editTitle, { name: isolate(caseDisplayReference(summary)) })}
      form={form}
      canSave={form.dirty}
      testIds={{ save: 'case-edit-save' }}
    >
      <PromisedDate
        value={form.values.promisedAt}
        onChange={(promisedAt) => form.change({ promisedAt })}
        keyPrefix="case-edit"
      />
      <FieldGroup label={t(texts.priority)}>
        <SegmentedChoice<CasePriority>
          {...form.field('priority')}
          label={t(texts.priority)}
          options={codeOptions(t, casePriorities)}
          testId="case-edit-priority"
        />
      </FieldGroup>
      <TextField {...form.field('intakeNotes')} label={t(texts.notes)} lines={3} testId="case-edit-notes" />
    </FormDialog>
  );
}
