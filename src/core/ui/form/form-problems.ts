import { sameValue } from '#core/data/same-value.ts';
import type { Text, TextValues } from '#core/l10n/text.ts';

/** A text with values. Numbers and amounts are formatted for the user. */
export interface ProblemText {
  readonly text: Text;
  readonly values?: TextValues;
  readonly numbers?: Readonly<Record<string, number>>;
  /** Amounts in centimes. */
  readonly amounts?: Readonly<Record<string, number>>;
}

/** The problem with a value; `true` if it is explained elsewhere on the page. */
type Problem = Text | ProblemText | true;

/**
 * The problems with a form's values, by field. For a list of lines, each line has its own:
 *
 *     const checkOrder = ({ supplier, lines }: Order): Problems<Order> => ({
 *       supplier: missing(supplier),
 *       lines: lines.map(checkLine),
 *     });
 */
export type Problems<T> = {
  readonly [K in keyof T]?:
    | Problem
    | (T[K] extends readonly (infer Line extends object)[] ? readonly Problems<Line>[] : never)
    | undefined;
};

/** The messages for a form's fields, by path: `name`, `phones.0.number`. A message is empty if the explanation is elsewhere. */
export type FieldMessages = ReadonlyMap<string, string>;

export function problemMessages(
  say: (problem: Text | ProblemText) => string,
  problems: object,
  at = '',
): FieldMessages {
  const found = Object.entries(problems).flatMap(([name, problem]): [string, string][] => {
    const path = at + name;
    if (!problem) return [];
    if (!Array.isArray(problem)) return [[path, problem === true ? '' : say(problem)]];
    return problem.flatMap((line: object, index) => [...problemMessages(say, line, `${path}.${index}.`)]);
  });
  return new Map(found);
}

/** The server's objections under the form's own names, except for values that have been changed since. */
export function standingRefusals<T extends object>(
  refused: FieldMessages,
  sent: T,
  values: T,
): FieldMessages {
  const standing = [...refused].flatMap(([name, message]): [string, string][] => {
    const path = pathOf(name, sent);
    return isUnchanged(path, sent, values) ? [[path, message]] : [];
  });
  return new Map(standing.reverse());
}

/** Turns `items.0.sell_price` into `items.0.sellPrice`, or into `items` if the form has no such lines. */
function pathOf(name: string, values: object): string {
  let value: unknown = values;
  let path = '';
  let field = '';
  for (const part of name.split('.')) {
    if (!(value instanceof Object)) break;
    const own = Object.hasOwn(value, part)
      ? part
      : part.replace(/_(\w)/g, (_, letter) => letter.toUpperCase());
    if (!Object.hasOwn(value, own)) break;
    path = path ? `${path}.${own}` : own;
    const inner = valueAt(value, own);
    // Lines show their own errors. Values in a plain list are reported at the list.
    if (!Array.isArray(value) || inner instanceof Object) field = path;
    value = inner;
  }
  return field || name;
}

function isUnchanged(path: string, sent: object, values: object): boolean {
  const [name = ''] = path.split('.');
  const before = valueAt(sent, name);
  const now = valueAt(values, name);
  // If the list has become longer or shorter, the same position can be another line.
  if (Array.isArray(before) && Array.isArray(now) && before.length !== now.length) return false;
  return sameValue(valueAt(sent, path), valueAt(values, path));
}

function valueAt(values: unknown, path: string): unknown {
  return path.split('.').reduce<unknown>((value, name) => (value as Record<string, unknown>)?.[name], values);
}
