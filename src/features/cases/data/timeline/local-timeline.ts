/*
 * Turns this device's own records of a repair into the same event shape that the server's history
 * has, so that both can be shown in one list. `localTimeline` maps each kind of record and sorts
 * the result. `withUnsent` then takes from such a list the events still marked as waiting and
 * merges them into the server's events. Both end in the same sort, so callers need not order
 * anything.
 */
import type { DeletedPayment, PaymentListItem } from '#features/payments/data/index.ts';
import type { CaseContactEntry } from '../detail/case-contacts.ts';
import type { CaseStatusChange } from '../detail/case-detail.ts';
import type { CaseNote } from '../detail/case-notes.ts';
import type { PendingStatusMove } from '../detail/pending-moves.ts';
import { withoutTokens } from '../notes/mentions.ts';
import type { TimelineEvent, TimelineKind } from './timeline-event.ts';

/** The kinds of events that this device knows without the server. */
export const localKinds: readonly TimelineKind[] = ['status', 'contact', 'payment', 'note'];

interface LocalRecords {
  readonly history: readonly CaseStatusChange[];
  readonly moves: readonly PendingStatusMove[];
  readonly contacts: readonly CaseContactEntry[];
  readonly notes?: readonly CaseNote[];
  readonly payments?: readonly PaymentListItem[];
  readonly deleted?: readonly DeletedPayment[];
}

/** The history of a repair as far as this device knows it, newest first. */
export function localTimeline(records: LocalRecords): TimelineEvent[] {
  // Notes, payments and deleted payments may be left out by the caller, and then simply add no
  // events.
  const { history, moves, contacts, notes = [], payments = [], deleted = [] } = records;
  // Spread first into each event, so that a record's own `isOffline` or `isWaiting` overrides it.
  // Placed last, it would reset them to false.
  const known = { isOffline: false, isWaiting: false };
  // Pending moves are given ids from their position, such as move-0, and always wait. A deleted
  // payment stays of the kind `payment`, and is told apart by `deleted_amount` in its data.
  return newestFirst([
    ...history.map(({ id, occurredAt: at, offline: isOffline, from, to, note }) => ({
      ...known,
      id,
      at,
      isOffline,
      kind: 'status' as const,
      data: { from, to, note },
    })),
    ...moves.map(({ recordedAt: at, from, to, note }, index) => ({
      ...known,
      id: `move-${index}`,
      at,
      kind: 'status' as const,
      data: { from, to, note },
      isWaiting: true,
    })),
    ...contacts.map(({ id, occurredAt: at, isUnsynced: isWaiting, channel, outcome, note }) => ({
      ...known,
      id,
      at,
      isWaiting,
      kind: 'contact' as const,
      data: { channel, outcome, note },
    })),
    ...notes.map(({ id, createdAt: at, isUnsynced: isWaiting, authorName, body }) => ({
      ...known,
      id,
      at,
      isWaiting,
      kind: 'note' as const,
      data: { body: withoutTokens(body) },
      userName: authorName ?? undefined,
    })),
    ...payments.map(({ id, receivedAt: at, receivedByName, number, note }) => ({
      ...known,
      id,
      at,
      kind: 'payment' as const,
      data: { number, note },
      userName: receivedByName ?? undefined,
    })),
    ...deleted.map(({ id, deletedAt: at, deletedByName, localDirty, number, amount, deletedReason }) => ({
      ...known,
      id,
      at,
      isWaiting: localDirty,
      kind: 'payment' as const,
      data: { number, deleted_amount: amount, note: deletedReason },
      userName: deletedByName ?? undefined,
    })),
  ]);
}

/** The server's history, with events from this device that have not reached the server. */
export function withUnsent(
  events: readonly TimelineEvent[],
  local: readonly TimelineEvent[],
): TimelineEvent[] {
  // An event can have reached the server while the local row still says it waits. If both lists
  // hold id 'a', the server's version is kept and the local one dropped.
  const known = new Set(events.map(({ id }) => id));
  return newestFirst([...local.filter(({ id, isWaiting }) => isWaiting && !known.has(id)), ...events]);
}

function newestFirst(events: readonly TimelineEvent[]): TimelineEvent[] {
  // The sort is stable and works on a copy: of two events at the same time, the one listed first
  // stays first, which in `withUnsent` is the local one.
  return events.toSorted((a, b) => b.at - a.at);
}
