import type { Text } from '#core/l10n/text.ts';

/** A fixed set of stored codes with their labels. An unknown code reads as `Fallback`. */
export interface Codes<Code extends string, Fallback = Code | undefined> {
  /** In the order in which pickers and filters show them. */
  readonly all: readonly Code[];
  readonly labels: Readonly<Record<Code, Text>>;
  has(stored: unknown): stored is Code;
  read(stored: unknown): Code | Fallback;
}

/**
 * Declares a set of codes as the database and the server store them. An unknown one reads as the fallback.
 *
 *     export const caseStatuses = codes({ pending: text('En attente', 'Pending', 'قيد الانتظار'), … }, 'pending');
 *     export type CaseStatus = CodeOf<typeof caseStatuses>;
 *
 *     status: code(caseStatuses)              // in a table: its rows come typed
 *     t(caseStatuses.labels[row.status])
 *     caseStatuses.read(answer.status)        // from elsewhere
 */
export function codes<Code extends string, Fallback extends Code | undefined = undefined>(
  labels: Readonly<Record<Code, Text>>,
  fallback?: Fallback,
): Codes<Code, Fallback> {
  const all = Object.keys(labels) as Code[];
  const has = (stored: unknown): stored is Code => all.includes(stored as Code);
  return { all, labels, has, read: (stored) => (has(stored) ? stored : (fallback as Fallback)) };
}

/**
 * What a stored code is called. One that only a later version of the app knows is shown as it is.
 *
 *     nameOfCode(t, paymentMethods, payment.method)
 */
export function nameOfCode<Code extends string>(
  t: (name: Text) => string,
  { has, labels }: Codes<Code, unknown>,
  stored: string,
): string {
  return has(stored) ? t(labels[stored]) : stored;
}

/** The union of a set's codes. */
export type CodeOf<Set> = Set extends Codes<infer Code, unknown> ? Code : never;
