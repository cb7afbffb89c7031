import { useEffect, useEffectEvent, useState } from 'react';
import type { Text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Provider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { confirmDiscard } from './confirm-discard.ts';
import type { FormRules } from './form-rules.ts';
import { tellOfDraftIn } from './tell-of-draft-in.ts';
import { type FormOf, useForm } from './use-form.ts';
import { useKeptDraft } from './use-kept-draft.ts';
import { useTellOfDraft } from './use-tell-of-draft.ts';

/** A form's first values, and whether they come from a draft. */
export interface OpenedForm<T> {
  readonly form: T;
  readonly isRestored: boolean;
  /** What has changed in the draft since somebody left it. */
  readonly news?: Text | undefined;
}

export interface Draft<T> extends OpenedForm<T> {
  readonly drafts: DraftStore<T> | undefined;
  /** Opens an empty form instead. */
  beginAnew(): void;
}

/**
 * The draft of a form, or an empty one; undefined until it has been read. `open` is for forms that can also start with
 * something else.
 *
 *     const draft = useDraft(purchaseDraftProvider, emptyPurchase);
 *     return draft ? <Purchase key={draft.form.id} draft={draft} /> : <Skeleton variant="detail" />;
 */
export function useDraft<T extends object>(
  store: Provider<DraftStore<T> | undefined>,
  begin: () => T,
  open?: (drafts: DraftStore<T>) => Promise<OpenedForm<T>>,
): Draft<T> | undefined {
  const container = useContainer();
  // The store stays that of the member who opened the form, even while the app is being locked.
  const [drafts] = useState(() => container.read(store));
  const [opened, setOpened] = useState<OpenedForm<T>>();
  const anew = (): OpenedForm<T> => ({ form: begin(), isRestored: false });

  async function find(): Promise<OpenedForm<T>> {
    if (!drafts) return anew();
    if (open) return open(drafts);
    const left = await drafts.load();
    return left ? { form: left, isRestored: true } : anew();
  }
  const load = useEffectEvent(async () => {
    if (opened) return;
    try {
      const found = await find();
      setOpened(found);
      if (drafts && !found.isRestored) await tellOfDraftIn(container, await drafts.elsewhere?.());
    } catch (error) {
      noteFailure(container, error);
      setOpened(anew());
    }
  });
  useEffect(() => void load(), []);

  return opened && { ...opened, drafts, beginAnew: () => setOpened(anew()) };
}

interface DraftFormRules<T, Result> extends FormRules<T, Result> {
  /** Whether the values are not worth keeping. By default, all input is kept. */
  isBlank?: (values: T) => boolean;
  /**
   * The draft survives a reload and the lock, but is deleted with the page. For data that may not be kept without a reason,
   * such as the papers of somebody who does not sell after all.
   */
  endsWithPage?: boolean;
  /** Told when the draft is back, if it lacks something that may not be kept and has to be typed again. */
  lacks?: (restored: T) => Text | undefined;
}

/**
 * A form that survives a reload and the lock until it is saved. Save it under the form's own `id`: however often it is tried,
 * even after a restart, it then remains one record.
 *
 *     const form = useDraftForm(draft, { check: checkPurchase, save: (purchase, { id }) => buy(id, purchase), done: open });
 *     <FormPage title={t(buyDevice)} form={form} steps={steps} />
 */
export function useDraftForm<T extends { readonly id: string }, Result>(
  { form: opened, isRestored, news, drafts, beginAnew }: Draft<T>,
  { isBlank: isBlankForm, endsWithPage, lacks, ...rules }: DraftFormRules<T, Result>,
): FormOf<T> {
  const container = useContainer();
  const form = useForm(opened, {
    ...rules,
    async save(values, attempt) {
      const result = await rules.save(values, { ...attempt, id: values.id });
      // If deleting fails, the draft is recognised by its id and deleted when the form is next opened.
      if (result !== false) void clear().catch((error) => noteFailure(container, error));
      return result;
    },
  });

  const [isTouched, setTouched] = useState(false);
  if (form.dirty && !isTouched) setTouched(true);
  const isBlank = isBlankForm ? isBlankForm(form.values) : !isTouched && !isRestored;
  const { isKept, hasFailed, clear } = useKeptDraft(drafts, isBlank ? undefined : form.values, isTouched);

  async function discard(): Promise<boolean> {
    if (!(await confirmDiscard(container))) return false;
    const cleared = clear();
    beginAnew();
    await cleared;
    return true;
  }

  useTellOfDraft({ restored: isRestored, discard, notice: news ?? lacks?.(opened) });

  return { ...form, draft: { isBlank, isKept, hasFailed, discard, ...(endsWithPage && { end: clear }) } };
}
