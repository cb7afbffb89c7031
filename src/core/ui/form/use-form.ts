import { useRef, useState } from 'react';
import { losesChanges } from '#core/data/merge-changes.ts';
import { useContainer } from '#core/providers/react.tsx';
import { useAction } from '../actions/use-action.ts';
import { openModalsProvider } from '../modal/open-modals.ts';
import type { AnyForm } from './any-form.ts';
import { secretsNotKept } from './draft-texts.ts';
import { asSaved, beginEditing, changesOf, type EditedRecord, withNews } from './edited-record.ts';
import { type FormFields, formFields, type KnownLines } from './form-fields.ts';
import type { FormRules } from './form-rules.ts';
import { SaveIds } from './save-ids.ts';
import { useBranchCheck } from './use-branch-check.ts';
import { useFormProblems } from './use-form-problems.ts';
import { useInterruption } from './use-interruption.ts';
import { useStateOf } from './use-state-of.ts';
import { useTellOfDraft } from './use-tell-of-draft.ts';
import { useTellOfLoss } from './use-tell-of-loss.ts';

export interface FormOf<T> extends AnyForm, FormFields<T> {
  /** Whether every change is checked, which starts with the first try to save. */
  readonly isChecked: boolean;
}

/**
 * The state and behaviour of a form. It starts with a record, and follows later changes of it in fields that the user has not
 * touched. It checks and saves the values, and shows the server's objections at the fields (`sell_price` at `sellPrice`).
 * `FormPage` and `FormDialog` draw the rest.
 *
 *     const form = useForm({ name: '', price: undefined as TypedNumber }, {
 *       check: checkPart,
 *       save: (part, { id }) => parts.create(id, part),
 *       done: navigator.pop,
 *     });
 *     <FormPage title={t(newPart)} form={form}>
 *       <TextField {...form.field('name')} label={t(texts.name)} required />
 *       <AmountField {...form.field('price')} label={t(texts.price)} />
 *     </FormPage>
 */
export function useForm<T extends object, Result = unknown>(
  record: T,
  rules: FormRules<T, Result>,
): FormOf<T> {
  const { of } = rules;
  const container = useContainer();
  const dialogs = () => container.read(openModalsProvider).filter(({ phase }) => phase === 'open').length;
  const dialogsAtSaving = useRef(0);
  const { left, secrets, keep, discard: askToDiscard } = useInterruption(record, of, discard);
  const [stored, setEdited] = useStateOf(of, (): EditedRecord<T> => {
    if (left) return left.edited;
    return rules.left ? { ...rules.left, record: rules.left.before } : beginEditing(record);
  });
  const [ids] = useStateOf(of, () => left?.ids ?? new SaveIds<T>());
  const [sent, setSent] = useStateOf<T | undefined>(of, () => undefined);
  const [isChecked, setChecked] = useStateOf(of, () => false);
  const [tries, setTries] = useState(0);
  const mayBeSavedHere = useBranchCheck();
  const saving = useAction(save, (result) => result !== false && rules.done?.(result), { showsError: true });

  const edited = withNews(stored, record);
  const [losses, setLosses] = useStateOf(of, () => 0);
  if (edited !== stored) {
    setEdited(() => edited);
    // What saving itself leaves out, such as an emptied line, was taken out by nobody else.
    const isOwn = saving.isRunning();
    if (!isOwn && losesChanges(stored.before, stored.values, record)) setLosses((count) => count + 1);
  }
  useTellOfLoss(losses);
  const { values } = edited;
  const dirty = Object.keys(changesOf(edited)).length > 0;
  useTellOfDraft({
    restored: left,
    isUnsaved: dirty || left?.lacksSecret,
    discard: dirty ? askToDiscard : undefined,
    notice: left?.lacksSecret ? secretsNotKept : undefined,
  });
  // A failure with another record does not concern this one.
  const failure = sent && saving.error;
  const problems = useFormProblems(rules, { values, isChecked, sent, failure });
  const [known] = useState<KnownLines>(() => new WeakMap());

  async function save(current: EditedRecord<T>): Promise<Result | false> {
    const { before, values } = current;
    const attempt = { id: ids.idOf(values), changes: changesOf(current), before };
    try {
      const result = await rules.save(values, attempt);
      if (result === false) return false;
      ids.saved();
      setChecked(() => false);
      setEdited((latest) => asSaved(latest, current));
      return result;
    } catch (error) {
      setSent(() => values);
      noteTry();
      throw error;
    }
  }

  /** From the first try that did not succeed, every change is checked. */
  function noteTry(): void {
    setTries((tries) => tries + 1);
    setChecked(() => true);
  }

  function discard(): void {
    if (saving.isRunning()) return;
    setEdited(() => beginEditing(record));
    setChecked(() => false);
    saving.forget();
  }

  function passes(): boolean {
    const areNone = problems.areNone();
    if (!areNone) noteTry();
    return areNone;
  }

  return {
    ...formFields({
      values,
      path: '',
      known,
      errors: problems,
      secrets,
      update(change) {
        // Changes while the form is being saved are ignored, as they would be lost with it.
        if (!saving.isRunning()) setEdited((latest) => ({ ...latest, values: change(latest.values) }));
      },
    }),
    dirty,
    busy: saving.busy,
    isSaving: saving.isRunning,
    isChecked,
    tries,
    failure,
    async submit() {
      if (saving.isRunning()) return;
      saving.forget();
      if (!passes()) return;
      // Asked before it counts as being saved: a question can stand until the app is locked.
      const isFine = mayBeSavedHere();
      if (isFine !== true && !(await isFine)) return;
      dialogsAtSaving.current = dialogs();
      await saving.run(edited);
    },
    passes,
    discard,
    interrupt:
      keep &&
      (() => {
        // A form that is being saved does not need to be kept, unless a question about it still stands.
        const isBeingSaved = saving.isRunning() && dialogs() <= dialogsAtSaving.current;
        if (!isBeingSaved && !rules.hasDraft) keep(edited, ids);
      }),
    messages: problems.messages,
  };
}
