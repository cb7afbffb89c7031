import { isValidElement, type ReactNode } from 'react';
import { type SessionState, sessionControllerProvider, syncSessionProvider } from '#core/auth/session.ts';
import type { JsonObject } from '#core/data/json.ts';
import { isPlain, sameValue } from '#core/data/same-value.ts';
import { unsavedWorkProvider } from '#core/navigation/unsaved-work.ts';
import { type Container, type Ref, service } from '#core/providers/index.ts';
import type { EditedRecord } from './edited-record.ts';
import type { SaveIds } from './save-ids.ts';

// When the app is locked or the server ends a session, pages and dialogs close. What somebody had typed there waits for them,
// and nobody else gets it. It ends when they sign out: what takes long to fill in has a draft.

/** Where a form stands, which says what it is about. */
export interface FormPlace {
  /** The address of its page, or what its dialog was opened with. */
  readonly at: ReactNode;
  /** The record, where that does not name it. */
  readonly of: string | number | undefined;
}

/** A form as its user left it. */
export interface InterruptedForm<T> {
  readonly place: FormPlace;
  readonly branchId: string | undefined;
  readonly edited: EditedRecord<T>;
  /** What was tried already stays one thing. */
  readonly ids: SaveIds<T>;
}

const interruptedFormsProvider = service('interruptedForms', (ref) => {
  const byMember = new Map<string, Set<InterruptedForm<unknown>>>();
  /** Whose forms they are: pages close after the session has ended. */
  let author = ref.read(syncSessionProvider);
  ref.listen(syncSessionProvider, (session) => {
    if (!session && isBackSoon(ref.read(sessionControllerProvider))) return;
    if (!session) byMember.clear();
    author = session;
  });
  return {
    branchId: () => author?.branchId,
    /** Those of the author, the latest last. */
    own(): Set<InterruptedForm<unknown>> {
      if (!author) return new Set();
      const member = `${author.tenantId} ${author.userId}`;
      const own = byMember.get(member) ?? new Set();
      byMember.set(member, own);
      return own;
    },
  };
});

/** The server has ended their session, and they only have to sign in again. */
function isBackSoon(state: SessionState): boolean {
  return state.status === 'signedOut' && ['sessionExpired', 'passwordChanged'].includes(state.reason);
}

type Access = Pick<Ref, 'read'>;

function ownForms<T>(container: Access): Set<InterruptedForm<T>> {
  return container.read(interruptedFormsProvider).own() as Set<InterruptedForm<T>>;
}

/** For the branch that its author works in, unless it was begun in another. */
export function keepInterrupted<T>(
  container: Access,
  form: Omit<InterruptedForm<T>, 'branchId'> & Partial<InterruptedForm<T>>,
): void {
  const branchId = container.read(interruptedFormsProvider).branchId();
  ownForms<T>(container).add({ branchId, ...form });
}

/** All that the signed-in member has typed and not saved: in forms that were interrupted, and in those that are open. */
export function typedForms(container: Access): InterruptedForm<unknown>[] {
  const own = ownForms<unknown>(container);
  const interrupted = [...own];
  for (const { interrupt } of container.read(unsavedWorkProvider)) interrupt?.();
  const all = [...own];
  // The open ones go on.
  for (const form of all) if (!interrupted.includes(form)) own.delete(form);
  return all;
}

/** What its user had typed into a form of these fields in the same place: in the branch that they work in, or in another. */
export function findInterrupted<T extends object>(
  container: Container,
  place: FormPlace,
  record: T,
): { here?: InterruptedForm<T> | undefined; elsewhere?: InterruptedForm<T> | undefined } {
  const fields = Object.keys(record);
  const found = [...ownForms<T>(container)].filter(
    (form) => sameValue(Object.keys(form.edited.record), fields) && isSamePlace(form.place, place),
  );
  const branchId = container.read(syncSessionProvider)?.branchId;
  const here = found.findLast((form) => form.branchId === branchId);
  return here ? { here } : { elsewhere: found.at(-1) };
}

/** It is on the screen again. A page that was hidden says so each time that it shows. */
export function takeInterrupted<T>(container: Container, form: InterruptedForm<T>): void {
  ownForms<T>(container).delete(form);
}

/** The same page or dialog about the same records. */
function isSamePlace(one: FormPlace, other: FormPlace): boolean {
  return one.of === other.of && isSamePageOrDialog(one.at, other.at);
}

function isSamePageOrDialog(one: ReactNode, other: ReactNode): boolean {
  if (!isValidElement<JsonObject>(one) || !isValidElement<JsonObject>(other)) return one === other;
  const names = Object.keys({ ...one.props, ...other.props });
  return one.type === other.type && names.every((name) => isSameThing(one.props[name], other.props[name]));
}

/** Records are the same by their ids, whatever has become of them since. */
function isSameThing(one: unknown, other: unknown): boolean {
  const records = recordsIn(one);
  return records.length > 0 ? sameValue(records, recordsIn(other)) : sameValue(one, other);
}

/** The id of a record, or of those that it is made of but for its lists. */
function recordsIn(value: unknown): unknown[] {
  if (!isPlain(value)) return [];
  return value.id === undefined ? Object.values(value).flatMap(recordsIn) : [value.id];
}
