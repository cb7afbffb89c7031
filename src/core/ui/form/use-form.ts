import { useMemo, useState } from 'react';
import { refusedFields } from '#core/api/refused-fields.ts';
import { useErrorText } from '#core/l10n/error-text.ts';
import type { Text } from '#core/l10n/text.ts';
import { useAction } from '../actions/use-action.ts';
import { asSaved, beginEditing, changesOf, type EditedRecord, withNews } from './edited-record.ts';
import { type FormFields, formFields, type KnownLines } from './form-fields.ts';
import { type FieldMessages, type Problems, problemMessages, standingRefusals } from './form-problems.ts';
import { SaveIds } from './save-ids.ts';
import { useInterruption } from './use-interruption.ts';
import { useProblemText } from './use-problem-text.ts';

export interface FormRules<T, Result> {
  /** What is wrong with the values. It is asked when somebody first saves, and from then on at every change. */
  check?: (values: T) => Problems<T>;
  /** Saves the values. `false` when nothing was saved after all, as when the user took a question back. */
  save: (values: T, attempt: SaveAttempt<T>) => Promise<Result | false>;
  /** Gets what `save` gave while the form is on the screen: the place to close it. */
  done?: ((result: Result) => unknown) | undefined;
  /**
   * Which fields a failure of `save` is about, as the values are now; nothing where it is about none. It is told there, as
   * what the server refuses is by itself: `(error) => (error instanceof PhoneAlreadyUsed ? { phone: error } : undefined)`.
   */
  refused?: (error: unknown, values: T) => Problems<T> | undefined;
  /** Said of a failure that has no words of its own, such as a fault in the app. */
  failed?: Text;
  /** What somebody was interrupted in, and the record as they saw it then. */
  left?: { readonly before: T; readonly values: T } | undefined;
  /** What is typed is kept apart from the form, through the lock too: kept twice, it could be saved twice. */
  hasDraft?: boolean;
}

interface SaveAttempt<T> {
  /**
   * For the new row, or as the key of the call. It stays the same while the same values are tried again: a payment whose
   * answer was lost is not booked twice.
   */
  readonly id: string;
  /**
   * Only the fields that the user has changed. A stored record gets these and nothing else: what others made of the rest
   * stays, also where this device has yet to hear of it.
   */
  readonly changes: Partial<T>;
  /** What the changes were made to: where the record has lines, `mergeChanges` makes them to the stored ones. */
  readonly before: T;
}

/** A form as its frame sees it, whatever it holds. */
export interface AnyForm {
  /** Something differs from what the form began with, or from what was last saved of it. */
  readonly dirty: boolean;
  readonly busy: boolean;
  /** How often somebody has tried to save. */
  readonly tries: number;
  /** What is kept of it until it is saved, where it has a draft. */
  readonly draft?: FormDraft;
  /** Checks the values and saves them, or shows what is wrong. */
  submit(): void;
  /** Checks the values without saving them, for something else that is done with them: true when nothing is wrong. */
  passes(): boolean;
  /** Takes back every change, and what was said of them. */
  discard(): void;
  /** The app is being locked: who typed this finds it again when they open the form anew. */
  interrupt(): void;
  /** What keeps the form from being saved, beside what its fields tell. To be asked once they are drawn. */
  messages(): {
    /** What the last try failed with. */
    readonly failure: string | undefined;
    /** How many fields have to be corrected. */
    readonly problems: number;
    /** What is wrong with fields that do not show. */
    readonly others: readonly string[];
  };
}

interface FormDraft {
  readonly isBlank: boolean;
  /** What is typed was kept on this device. */
  readonly isKept: boolean;
  /** It could not be, as on a full disk: it goes with the page. */
  readonly hasFailed: boolean;
  /** Asks, and empties the form; false when its user would rather keep it. */
  discard(): Promise<boolean>;
  /** Drops it with the page. Otherwise it is there when the form opens again. */
  end?(): Promise<void>;
}

export interface FormOf<T> extends AnyForm, FormFields<T> {
  /** The values are checked at every change: somebody has tried to save them. */
  readonly isChecked: boolean;
  /** The error that the last try ended with. */
  readonly failure: unknown;
}

/**
 * What a form holds and does. It shows a record, follows it where the user has changed nothing, checks the values, saves
 * them, and shows what the server refuses at its field (`sell_price` at `sellPrice`). `FormPage` and `FormDialog` draw
 * the rest.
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
  const say = useProblemText();
  const errorText = useErrorText();
  const interruption = useInterruption(record, discard);
  const [stored, setEdited] = useState(() => {
    if (interruption.left) return interruption.left.edited;
    return rules.left ? { ...rules.left, record: rules.left.before } : beginEditing(record);
  });
  const [sent, setSent] = useState(record);
  const [isChecked, setChecked] = useState(false);
  const [tries, setTries] = useState(0);
  const [ids] = useState(() => interruption.left?.ids ?? new SaveIds<T>());
  const saving = useAction(save, (result) => result !== false && rules.done?.(result), { showsError: true });

  const edited = withNews(stored, record);
  if (edited !== stored) setEdited(edited);
  const { values } = edited;

  const refused = refusedFields(saving.error) ?? ownRefusal();
  const told = new Map([
    ...standingRefusals(refused ?? new Map(), sent, values),
    ...(isChecked ? problemsOf(values) : []),
  ]);
  // While the form is being saved, its lines take no changes.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are others then
  const known = useMemo<KnownLines>(() => new WeakMap(), [saving.busy]);
  // Fields say that they are there while they are drawn. What none of them tells stands by the buttons, drawn last.
  const shown = new Set<string>();

  function ownRefusal(): FieldMessages | undefined {
    const problems = saving.error === undefined ? undefined : rules.refused?.(saving.error, values);
    return problems && problemMessages(say, problems);
  }

  function problemsOf(current: T): FieldMessages {
    return problemMessages(say, rules.check?.(current) ?? {});
  }

  async function save(current: EditedRecord<T>): Promise<Result | false> {
    const { before, values } = current;
    const attempt = { id: ids.idOf(values), changes: changesOf(current), before };
    const result = await rules.save(values, attempt);
    if (result === false) return false;
    ids.saved();
    setChecked(false);
    setEdited((latest) => asSaved(latest, current));
    return result;
  }

  function discard(): void {
    setEdited(beginEditing(record));
    setChecked(false);
    saving.forget();
  }

  function passes(): boolean {
    setTries(tries + 1);
    setChecked(true);
    return problemsOf(values).size === 0;
  }

  return {
    ...formFields({
      values,
      path: '',
      known,
      errors: {
        of(path) {
          shown.add(path);
          return told.get(path);
        },
        areIn: (line) => [...told.keys()].some((path) => path === line || path.startsWith(`${line}.`)),
      },
      update(change) {
        // What is typed while the form is being saved would be lost with it.
        if (!saving.busy) setEdited((latest) => ({ ...latest, values: change(latest.values) }));
      },
    }),
    dirty: Object.keys(changesOf(edited)).length > 0,
    busy: saving.busy,
    isChecked,
    tries,
    failure: saving.error,
    submit() {
      if (saving.busy) return;
      saving.forget();
      if (!passes()) return;
      setSent(values);
      void saving.run(edited);
    },
    passes,
    discard,
    interrupt() {
      // What is on its way needs nobody to come back.
      if (!saving.busy && !rules.hasDraft) interruption.keep({ edited, ids });
    },
    messages() {
      const isFailed = saving.error !== undefined && !refused;
      return {
        failure: isFailed ? errorText(saving.error, rules.failed) : undefined,
        problems: told.size,
        others: [...told].flatMap(([path, words]) => (words && !shown.has(path) ? [words] : [])),
      };
    },
  };
}
