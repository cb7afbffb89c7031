import type { Operation, SyncedTable } from '#core/db/table.ts';
import type { ExplainedCode } from '#core/l10n/refusal-texts.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { Asked, Change, Who, WritingRight } from './asked.ts';
import { writingRights } from './writing-rights.ts';

/** The codes for writes that are closed to every device, whoever is signed in. */
export const closedToAll = ['sync_op_unsupported', 'sync_field_not_writable'] as const;
const [closedRow, closedColumn] = closedToAll;

/**
 * The error code of the first part of a change that the people behind it may not do; undefined if they may do all of it.
 *
 *     await findForbidden(expenses, change) // 'permission_denied'
 */
export async function findForbidden(table: SyncedTable, change: Change): Promise<ExplainedCode | undefined> {
  const { who: _, columns, ...right } = rightFor(change);
  let code = await codeOf({ ...right, who: whoMay(table, change) }, closedRow, change);
  for (const [field, value] of Object.entries(change.values)) {
    const isNamed = columns?.[field] !== undefined;
    // Whoever wrote the table's line did not know of a column that came later.
    const isClosed = isFixed(table, change, field) || (!isNamed && table.columns[field]!.since !== undefined);
    const asked = isClosed ? 'nobody' : (columns?.[field] ?? columns?.others ?? 'everybody');
    code ??= await codeOf(askedBy(asked), closedColumn, change, value);
  }
  return code;
}

/** Who may make this kind of change, before its columns are looked at. */
export function whoMay({ columns }: SyncedTable, change: Change): Who {
  const { who } = rightFor(change);
  if (typeof who === 'string' || !('kind' in who)) return who;
  const { kind, rights } = who;
  const code = typeof kind === 'string' ? (change.values[kind] ?? columns[kind]!.default) : kind(change);
  return rights[String(code)] ?? 'nobody';
}

function rightFor({ operation: { entity, op } }: Change): WritingRight {
  return askedBy(writingRights.get(entity)?.[op as Operation] ?? 'nobody');
}

/** Lets a list of permissions stand for `{ who: … }`. */
function askedBy<A extends object>(asked: Who | A): { who: Who } | A {
  return typeof asked === 'string' || Array.isArray(asked) ? { who: asked as Who } : (asked as A);
}

/**
 * Whether the change may not touch the field at all. A status changes only by a transition, which changes nothing else, and a
 * row stays with its repair or quote.
 */
function isFixed({ columns, sync }: SyncedTable, { operation: { op } }: Change, field: string): boolean {
  if (op === 'transition') return field !== 'status';
  if (op === 'update' && typeof sync.scope === 'object' && field === sync.scope.via) return true;
  return columns[field]!.policy === 'stateMachine' && sync.operations.includes('transition');
}

/** `closed` is the error code for what nobody may do. */
async function codeOf(
  { who, unless, also, code }: Asked,
  closed: ExplainedCode,
  change: Change,
  value?: SqlValue,
): Promise<ExplainedCode | undefined> {
  const isOffered = who === 'everybody' || (who !== 'nobody' && who.some(change.writers.may));
  if (!isOffered && !(await unless?.(change, value))) {
    return code ?? (who === 'nobody' ? closed : 'permission_denied');
  }
  return also && codeOf(also, closed, change, value);
}
