import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { sameValue } from '#core/data/same-value.ts';
import { interruptionsProvider, unsavedWorkProvider } from '#core/navigation/unsaved-work.ts';
import { type Container, type Ref, service } from '#core/providers/index.ts';
import type { EditedRecord } from './edited-record.ts';
import type { SaveIds } from './save-ids.ts';

// Locking the app, or the end of a session, closes all pages and dialogs. What somebody had typed into them is kept here for
// that member, also after somebody else has signed in. Forms that take long to fill in have a draft as well.

/** The place of a form, which identifies what it is about, also for a later version of the app. */
export interface FormPlace {
  /** The page's address, or `dialog`. */
  readonly at: string;
  /** What is done in the dialog, and with which record. On a page, the record if the address does not identify it. */
  readonly of: string | number | undefined;
}

/** A form as its user left it. */
export interface InterruptedForm<T> {
  readonly place: FormPlace;
  readonly branchId: string | undefined;
  readonly edited: EditedRecord<T>;
  /** The ids that were already used to save it, so that another try does not create a second record. */
  readonly ids: SaveIds<T>;
  /** Whether there was a secret, which has to be typed again. */
  readonly lacksSecret?: boolean;
}

const interruptedFormsProvider = service('interruptedForms', (ref) => {
  const byMember = new Map<string, Set<InterruptedForm<unknown>>>();
  const offered = new Set<InterruptedForm<unknown>>();
  /** The owner of the forms. It is remembered, as pages only close after the session has ended. */
  let author = ref.read(syncSessionProvider);
  ref.listen(syncSessionProvider, (session) => {
    author = session ?? author;
  });
  ref.listen(localWipeProvider, ({ done }) => {
    if (done) byMember.clear();
  });
  return {
    /** Forms that are being drawn again. */
    offered,
    branchId: () => author?.branchId,
    /** The author's forms, the latest last. */
    own(): Set<InterruptedForm<unknown>> {
      if (!author) return new Set();
      const member = `${author.tenantId} ${author.userId}`;
      const own = byMember.get(member) ?? new Set();
      byMember.set(member, own);
      return own;
    },
  };
});

type Access = Pick<Ref, 'read'>;

function ownForms<T>(container: Access): Set<InterruptedForm<T>> {
  return container.read(interruptedFormsProvider).own() as Set<InterruptedForm<T>>;
}

/** Belongs to the branch in which its author works, unless another is given. */
export function keepInterrupted<T>(
  container: Access,
  form: Omit<InterruptedForm<T>, 'branchId'> & Partial<InterruptedForm<T>>,
): void {
  const branchId = container.read(interruptedFormsProvider).branchId();
  ownForms<T>(container).add({ branchId, ...form });
}

/** What the member had typed into forms that were closed since. */
export const interruptedForms = (container: Access): InterruptedForm<unknown>[] => [
  ...ownForms<unknown>(container),
];

/** Everything that the signed-in member has typed but not saved, in interrupted and in open forms. */
export function typedForms(container: Access): InterruptedForm<unknown>[] {
  const own = ownForms<unknown>(container);
  const interrupted = [...own];
  for (const { interrupt } of container.read(unsavedWorkProvider)) interrupt?.();
  const all = [...own];
  // The open forms stay open, so they don't count as interrupted.
  for (const form of all) if (!interrupted.includes(form)) own.delete(form);
  return all;
}

/**
 * What the member had typed into a form with these fields in the same place: `here` if it belongs to their present branch,
 * otherwise `elsewhere`.
 */
export function findInterrupted<T extends object>(
  container: Container,
  place: FormPlace,
  record: T,
): { here?: InterruptedForm<T> | undefined; elsewhere?: InterruptedForm<T> | undefined } {
  const fields = Object.keys(record);
  const found = [...ownForms<T>(container)].filter(
    (form) => sameValue(Object.keys(form.edited.record), fields) && sameValue(form.place, place),
  );
  const branchId = container.read(syncSessionProvider)?.branchId;
  const here = found.findLast((form) => form.branchId === branchId);
  if (here) container.read(interruptedFormsProvider).offered.add(here);
  return here ? { here } : { elsewhere: found.at(-1) };
}

/** Removes a form that is on the screen again. Hidden pages repeat this each time they are shown. */
export function takeInterrupted<T>(container: Container, form: InterruptedForm<T>): void {
  ownForms<T>(container).delete(form);
  container.read(interruptedFormsProvider).offered.delete(form);
  container.set(interruptionsProvider, (times) => times + 1);
}

/**
 * Removes the forms that could not be drawn again, such as those of an earlier version of the app. Otherwise their page or
 * dialog would fail each time.
 */
export function dropFailed(container: Container): void {
  for (const form of container.read(interruptedFormsProvider).offered) takeInterrupted(container, form);
}
