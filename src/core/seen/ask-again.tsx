/*
 * Asks somebody to confirm a decision when the values behind it have changed. `askAgain` opens the
 * dialog and waits for its result, and the dialog draws a row for each fact. A row looks up the
 * column to learn how its values are written, then shows the present value prominently with the
 * earlier one beneath it.
 */
import { syncedTableNamed } from '#core/db/schema.ts';
import { sqlName } from '#core/db/table.ts';
import { useText } from '#core/l10n/language.ts';
import { goOn } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { LabelValueRow } from '../ui/figures/label-value-row.tsx';
import { Note } from '../ui/layout/note.tsx';
import { Stack } from '../ui/layout/stack.tsx';
import { DialogMessage } from '../ui/modal/dialog-message.tsx';
import { ModalScaffold } from '../ui/modal/modal-scaffold.tsx';
import { useClose } from '../ui/modal/modal-scope.ts';
import { showModal } from '../ui/modal/show-modal.ts';
import type { ChangedFact } from './changed-meanwhile.ts';
import { codesOf, countedFields, fieldNames } from './field-names.ts';
import { writeFieldValue } from './write-field-value.ts';

/**
 * Serves as the title, and as the label of a row whose field has no name of its own.
 */
const changedMeanwhile = text('Changé entre-temps', 'Changed meanwhile', 'تغيّر في هذه الأثناء');
const stillWanted = text(
  "Un collègue ou un autre appareil a modifié ceci depuis l'ouverture. Vérifiez avant de continuer.",
  'A colleague or another device has changed this since you opened it. Check it before you go on.',
  'عدّل زميل أو جهاز آخر هذا منذ أن فتحته. تحقّق قبل المتابعة.',
);
/**
 * `{value}` is filled in with the formatted earlier value, at the place that suits each language.
 */
const before = text('Avant : {value}', 'Before: {value}', 'قبل: {value}');

/** Shows the values that somebody decided on, and what they are now. True if the user wants to go on. */
export async function askAgain(container: Container, facts: readonly ChangedFact[]): Promise<boolean> {
  // Anything other than `true`, such as no result at all, counts as not going on.
  return (await showModal<boolean>(container, <AskAgain facts={facts} />, { size: 's' })) === true;
}

/**
 * Rows are keyed by field alone, so one list of facts should hold a field only once, even across
 * tables.
 */
function AskAgain({ facts }: { facts: readonly ChangedFact[] }) {
  const t = useText();
  // Its type has to match that of `showModal` in `askAgain`, which receives what is passed here.
  const close = useClose<boolean>();
  return (
    <ModalScaffold
      title={t(changedMeanwhile)}
      primaryLabel={t(goOn)}
      primaryIntent="warning"
      onPrimary={() => close(true)}
      testIds={{ primary: 'changed-go-on', cancel: 'changed-leave' }}
    >
      <DialogMessage>
        <Stack testId="changed-meanwhile">
          <p>{t(stillWanted)}</p>
          {facts.map((fact) => (
            <FactRow key={fact.field} fact={fact} />
          ))}
        </Stack>
      </DialogMessage>
    </ModalScaffold>
  );
}

function FactRow({ fact: { table = '', field, seen, standing } }: { fact: ChangedFact }) {
  const t = useText();
  const format = useFormats();
  // Stays undefined when no table or no such column is found. The lines below then work from the
  // field's name alone.
  const column = syncedTableNamed(table)?.columns[field];
  const name = sqlName(field, column);
  // A column decides by its own kind. Without one, a field is a whole number if it is listed as
  // counted, and money otherwise, so a new count that comes without a table has to be added to
  // that list.
  const kind = column?.kind ?? (countedFields.includes(field) ? 'integer' : 'money');
  // Used for both values, so the earlier and the present one are written alike and can be
  // compared.
  const shown = { kind, codes: codesOf(table, name) };
  return (
    <LabelValueRow
      label={t(fieldNames[name] ?? changedMeanwhile)}
      value={
        <>
          <strong>{writeFieldValue(t, format, shown, standing)}</strong>
          <Note>{t(before, { value: writeFieldValue(t, format, shown, seen) })}</Note>
        </>
      }
    />
  );
}
