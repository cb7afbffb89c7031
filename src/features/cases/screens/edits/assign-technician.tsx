/*
 * Opens a dialog in which a repair is given to a technician or to nobody, with an optional note.
 * The repair, the list of technicians and their workload are watched separately, so the dialog can
 * open before the list is there and shows a placeholder or an error in its place. Saving runs
 * assignTechnician in a transaction, then closes the dialog with true and confirms.
 */
import { MemberAvatar } from '#core/auth/member-avatar.tsx';
import { textLimits } from '#core/data/text-limits.ts';
import { repairsInProgress } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { optionalNote } from '#core/l10n/words.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { techniciansProvider } from '#core/shop/technicians.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import { notChanged } from '../../data/edits/case-edit-refused.ts';
import { assignTechnician } from '../../data/edits/edit-case.ts';
import { technicianWorkloadProvider } from '../../data/technician-workload.ts';
import * as texts from './texts.ts';

/** Assigns a repair to a technician, or to nobody. */
export const openAssignTechnician = (container: Container, repair: CaseSummary) =>
  showModal<boolean>(container, <AssignTechnician opened={repair} />);

function AssignTechnician({ opened }: { opened: CaseSummary }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const technicians = useWatch(techniciansProvider);
  // Counts may be missing while they load or for a technician without an entry; both show as 0
  // repairs.
  const workload = useWatch(technicianWorkloadProvider).data;
  // The summary from the list that opened the dialog serves until the watched case has data. After
  // that, a change made elsewhere also changes who counts as currently assigned.
  const repair = useWatch(caseDetailProvider(opened.id)).data?.summary ?? opened;
  // A null technicianId means that nobody is assigned, and it is the value of the first option as
  // well.
  const { id: caseId, technicianId: current, technicianName } = repair;
  const form = useForm(
    { technicianId: current, note: '' },
    {
      of: `assign-technician ${caseId}`,
      // The form values are spread into the argument, so their names, technicianId and note, have
      // to match what assignTechnician takes.
      save: (assignment) =>
        container.read(syncWriterProvider).transaction(assignTechnician, { caseId, ...assignment }),
      done() {
        close(true);
        showSnack(container, t(texts.technicianSaved));
      },
      failed: notChanged,
    },
  );
  // Empty until the list has loaded, which makes any assigned technician with a name look gone for
  // that time. This does not show, as the options are rendered only once there is data.
  const known = technicians.data ?? [];
  // A technician who has left the shop stays assigned until somebody chooses another one.
  const isGone = current !== null && technicianName !== null && !known.some(({ id }) => id === current);
  // Adds the absent technician under the name stored with the repair, as otherwise none of the
  // options would be the selected one. With A and B in the shop and C assigned, the choices are
  // nobody, A, B and C.
  const offered = isGone ? [...known, { id: current, name: technicianName }] : known;
  // Saving needs a loaded list and a choice other than the current technician, so a note alone
  // cannot be saved. The note field stays outside the conditions and is there even if the list
  // fails to load.
  return (
    <FormDialog
      title={t(texts.technicianTitle)}
      form={form}
      saveLabel={t(texts.assign)}
      canSave={technicians.data !== undefined && form.values.technicianId !== current}
      testIds={{ save: 'case-assign-save' }}
    >
      <Note size="m">
        <bdi dir="ltr">{caseDisplayReference(repair)}</bdi>
      </Note>
      {technicians.status === 'error' && (
        <Banner tone="danger" message={t(texts.techniciansNotLoaded)} testId="case-assign-load-failed" />
      )}
      {technicians.status === 'loading' && <Skeleton variant="list" count={3} padding={0} />}
      {technicians.data && (
        <RadioGroup
          {...form.field('technicianId')}
          label={t(texts.technicianTitle)}
          hideLabel
          options={[
            { value: null, label: t(texts.unassigned), testId: 'case-assign-none' },
            ...offered.map(({ id, name }) => ({
              value: id,
              label: name,
              testId: `case-assign-${id}`,
              detail: t(repairsInProgress, { count: workload?.get(id) ?? 0 }),
              picture: <MemberAvatar name={name} radius={16} />,
            })),
          ]}
        />
      )}
      <TextField
        {...form.field('note')}
        label={t(optionalNote)}
        lines={2}
        maxLength={textLimits.repair.moveNote}
        testId="case-assign-note"
      />
    </FormDialog>
  );
}
