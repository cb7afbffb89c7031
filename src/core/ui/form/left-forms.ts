import type { JsonObject } from '#core/data/json.ts';
import { oneByOne } from '#core/data/one-by-one.ts';
import { isPlain, sameValue } from '#core/data/same-value.ts';
import { interruptionsProvider } from '#core/navigation/unsaved-work.ts';
import { service } from '#core/providers/index.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import { type InterruptedForm, interruptedForms, keepInterrupted, typedForms } from './interrupted-forms.ts';
import { SaveIds } from './save-ids.ts';

// Another window can take over the device, and a new version of the app replaces this page. So unsaved forms are stored, sealed,
// whenever the window loses the focus, and the next page reads them. What the lock or a required update has closed stays stored
// until its form has it back.

interface LeftForms {
  readonly forms: readonly InterruptedForm<unknown>[];
}

const leftFormsStoreProvider = memberDraftStore<LeftForms>('forms.left', { encode, decode }, 'pages');

/** Stores what the signed-in member has typed and not saved, for the next page. */
export const leftFormsProvider = service('leftForms', (ref) => {
  const inTurn = oneByOne();
  const reads = new WeakMap<DraftStore<LeftForms>, Promise<void>>();

  async function readFrom(store: DraftStore<LeftForms>): Promise<void> {
    const known = interruptedForms(ref);
    for (const form of (await store.load())?.forms ?? []) {
      // After the lock, this page still has the forms that it has stored.
      if (!known.some((one) => isSameForm(one, form))) keepInterrupted(ref, form);
    }
  }

  function readOnce(store: DraftStore<LeftForms>): Promise<void> {
    const read = reads.get(store) ?? readFrom(store).catch(() => {});
    reads.set(store, read);
    return read;
  }

  // Pages close only after the session has ended, when there is no store any more.
  let latestStore = ref.read(leftFormsStoreProvider);
  ref.listen(leftFormsStoreProvider, (store) => {
    latestStore = store ?? latestStore;
  });

  const write = (collect: typeof typedForms) =>
    inTurn(async () => {
      if (!latestStore) return;
      // Otherwise this would delete what no page has read yet.
      await readOnce(latestStore);
      const forms = collect(ref).filter(({ edited }) => isData(edited));
      await (forms.length > 0 ? latestStore.save({ forms }) : latestStore.remove());
    }).catch(() => {});

  const leftForms = {
    /** Resolves once the stored forms can be found by the pages that they belong to. */
    read(): Promise<void> {
      const store = ref.read(leftFormsStoreProvider);
      return store ? inTurn(() => readOnce(store)) : Promise.resolve();
    },
    write: () => write(typedForms),
    /** The window has the focus again: what is stored of open forms is out of date. */
    forgetOpen: () => write(interruptedForms),
  };

  const end = new AbortController();
  const { signal } = end;
  globalThis.addEventListener?.('blur', leftForms.write, { signal });
  globalThis.addEventListener?.('focus', leftForms.forgetOpen, { signal });
  ref.listen(interruptionsProvider, () => void leftForms.forgetOpen());
  ref.onDispose(() => end.abort());
  return leftForms;
});

/** Whether both are the same form in the same place, which cannot have two. */
function isSameForm(one: InterruptedForm<unknown>, other: InterruptedForm<unknown>): boolean {
  const identify = ({ place, branchId, edited }: InterruptedForm<unknown>) => [
    place,
    branchId,
    Object.keys(edited.values as object),
  ];
  return sameValue(identify(one), identify(other));
}

function isData(value: unknown): boolean {
  if (Array.isArray(value)) return value.every(isData);
  if (isPlain(value)) return Object.values(value).every(isData);
  return value instanceof Uint8Array || !['object', 'function'].includes(typeof value) || value === null;
}

function encode({ forms }: LeftForms): object {
  return { forms: forms.map(({ ids, ...form }) => withNothing({ ...form, tried: ids.tried })) };
}

function decode({ forms }: JsonObject): LeftForms {
  const left = withoutNothing(forms) as (InterruptedForm<unknown> & Pick<SaveIds<unknown>, 'tried'>)[];
  return { forms: left.map(({ tried, ...form }) => ({ ...form, ids: new SaveIds(tried) })) };
}

/** JSON leaves out undefined fields, but a form is recognised by the names of its fields. */
function withNothing(value: unknown): unknown {
  if (value === undefined) return { isNothing: true };
  return within(value, withNothing);
}

function withoutNothing(value: unknown): unknown {
  // The page ended before the file of a photo was written.
  const isLostPhoto = isPlain(value) && 'bytes' in value && value.bytes === undefined;
  if (isLostPhoto || (isPlain(value) && value.isNothing === true)) return undefined;
  return within(value, withoutNothing);
}

function within(value: unknown, change: (inner: unknown) => unknown): unknown {
  if (Array.isArray(value)) return value.map(change);
  if (!isPlain(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, change(inner)]));
}
