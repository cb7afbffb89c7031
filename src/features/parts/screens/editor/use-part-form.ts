import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { savePart } from './save-part.ts';
import { partNotSaved } from './texts.ts';
import { checkPart, type TypedPart, typedPartOf } from './typed-part.ts';

interface PartFormOptions {
  /** In a dialog: what was searched for. */
  readonly of?: string;
  /** Undefined for a new part. */
  readonly stored: PartSummary | undefined;
  /** What is known of a new part already. */
  readonly begun?: Partial<TypedPart>;
  /** Called with the id of the saved part. */
  readonly done: (id: string) => unknown;
}

/** The form for a part, on a page of its own or in a dialog. */
export function usePartForm({ of, stored, begun, done }: PartFormOptions) {
  const container = useContainer();
  const editing = { stored, seesCosts: useWatch(currentPermissionsProvider).has('parts.view_buy_price') };
  const form = useForm<TypedPart, string>(
    { ...typedPartOf(stored), ...begun },
    {
      of,
      check: (typed) => checkPart(typed, editing),
      save: async (typed, { id }) =>
        (await savePart(container, typed, editing, id)) ? (stored?.id ?? id) : false,
      failed: partNotSaved,
      done,
    },
  );
  return { form, editing };
}
