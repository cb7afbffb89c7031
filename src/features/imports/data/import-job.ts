import {
  type DuplicateStrategy,
  duplicateStrategies,
  type ImportEncoding,
  type ImportStatus,
  type ImportTotals,
  type ImportType,
  importEncodings,
  importFields,
  importStatuses,
  importTypes,
} from '#core/codes/imports.ts';
import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { objectOf, objectsOf, textOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import type { Text } from '#core/l10n/text.ts';

/** An import, as the server reports it. */
export interface ImportJob {
  readonly id: string;
  readonly type: ImportType;
  readonly status: ImportStatus;
  readonly encoding: ImportEncoding | undefined;
  /** The columns of the file. */
  readonly headers: readonly ImportHeader[];
  /** The names of the workbook's sheets that are not imported, as they have other columns. */
  readonly unreadSheets: readonly string[];
  /** The fields that a column can be matched to. */
  readonly fields: readonly ImportField[];
  readonly strategies: readonly DuplicateStrategy[];
  readonly mapping: ImportMapping;
  readonly duplicates: DuplicateStrategy;
  readonly updatesQuantities: boolean;
  /** The branch that gets the repairs and the pieces of the file. */
  readonly branchId: string | null;
  readonly totals: ImportTotals;
  readonly hasErrorsFile: boolean;
  readonly canBeUndone: boolean;
  readonly sameFileImportedAt: number | undefined;
  readonly finishedAt: number | undefined;
}

/** The field for each column, by the column's name. */
export type ImportMapping = Readonly<Record<string, string>>;

export interface ImportHeader {
  readonly name: string;
  readonly samples: readonly string[];
}

interface ImportField {
  readonly key: string;
  readonly required: boolean;
}

/** One of the first rows of the file, with the result of the check. */
export interface ImportRow {
  readonly row: number;
  /** The values by field. The error codes have the same keys. */
  readonly values: Readonly<Record<string, string>>;
  readonly errors: Readonly<Record<string, readonly string[]>>;
}

export function readJob(job: JsonObject): ImportJob {
  return {
    id: textOf(job.id) ?? '',
    type: importTypes.read(job.type),
    status: importStatuses.find((status) => status === job.status) ?? 'pending',
    encoding: importEncodings.read(job.encoding),
    headers: objectsOf(job.headers).map(({ name, samples }) => ({
      name: wordOf(name),
      samples: listOf(samples).map(wordOf),
    })),
    unreadSheets: listOf(job.unread_sheets).map(wordOf),
    fields: objectsOf(job.fields).map(({ key, required }) => ({
      key: wordOf(key),
      required: required === true,
    })),
    strategies: listOf(job.strategies).map(duplicateStrategies.read),
    mapping: valuesOf(job.mapping, textOf),
    duplicates: duplicateStrategies.read(job.duplicate_strategy),
    updatesQuantities: objectOf(job.options).update_quantities === true,
    branchId: textOf(job.branch_id) ?? null,
    totals: valuesOf(job.totals, wholeOf),
    hasErrorsFile: job.has_errors_file === true,
    canBeUndone: job.undo_available === true,
    sameFileImportedAt: timeOf(job.same_file_imported_at),
    finishedAt: timeOf(job.finished_at),
  };
}

export function readImportRow({ row, values, errors }: JsonObject): ImportRow {
  return {
    row: wholeOf(row) ?? 0,
    values: valuesOf(values, wordOf),
    errors: valuesOf(errors, (codes) => listOf(codes).map(wordOf)),
  };
}

/** The name of a field. Fields from later versions of the server show their key. */
export function fieldLabel(type: ImportType, key: string): Text {
  const labels: Readonly<Record<string, Text>> = importFields[type].labels;
  return Object.hasOwn(labels, key) ? labels[key]! : { fr: key, en: key, ar: key };
}

function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}

/** The text of a cell, which may be a number. */
function wordOf(value: unknown): string {
  return value === null || value === undefined ? '' : String(value);
}

/** The entries of an object that `read` accepts. */
function valuesOf<T>(object: unknown, read: (value: unknown) => T | undefined): Record<string, T> {
  if (!isJsonObject(object)) return {};
  const entries = Object.entries(object).map(([key, value]) => [key, read(value)] as const);
  return Object.fromEntries(entries.filter((entry): entry is [string, T] => entry[1] !== undefined));
}
