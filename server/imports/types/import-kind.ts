import type { DuplicateStrategy, ImportFieldOf, ImportRowError, ImportType } from '#core/codes/imports.ts';
import type { Reader } from '#core/db/database.ts';
import type { SyncedTable } from '#core/db/table.ts';
import type { Zone } from '#core/time/zone.ts';
import type { ImportWriter } from '../journal/import-writer.ts';
import type { DecimalMark } from '../values/read-values.ts';

/** One row of the file, its cells by the fields that they were matched to. */
export interface ImportRow {
  readonly line: number;
  readonly values: Readonly<Record<string, string>>;
  /** How the file writes the decimals of its amounts, where it tells. */
  readonly decimalMark: DecimalMark | undefined;
}

/** What is wrong with a row, by field. */
export type RowErrors = Readonly<Record<string, readonly ImportRowError[]>>;

/** What becomes of a row. */
export interface Finding {
  readonly outcome: 'created' | 'updated' | 'skipped' | 'refused';
  /** Why it is refused, or what it has in common with something that is there already. */
  readonly errors?: RowErrors;
  /** The shop has it already, or an earlier row does. */
  readonly isDuplicate?: boolean;
  /** Several rows can make one record: the first of them writes it. */
  write?(writer: ImportWriter): Promise<void>;
}

/** Where and how rows are looked at. */
export interface Examination {
  readonly tx: Reader;
  readonly tenantId: string;
  readonly now: number;
  readonly zone: Zone;
  readonly strategy: DuplicateStrategy;
  readonly options: { readonly updateQuantities: boolean };
  /** What earlier rows of the file will bring, by whatever can stand only once. */
  readonly brought: Map<string, string>;
}

export interface ImportKind<Type extends ImportType = ImportType> {
  readonly type: Type;
  /** What a row makes, besides what belongs to it. */
  readonly table: SyncedTable;
  /** What the file must have a column for. */
  readonly required: readonly ImportFieldOf<Type>[];
  /** What can be done with a row that the shop has already; the first is the usual one. */
  readonly strategies: readonly DuplicateStrategy[];
  /** The fields that hold money. */
  readonly amounts?: readonly ImportFieldOf<Type>[];
  /** What the rows have in common that make one record. */
  readonly together?: ImportFieldOf<Type>;
  /** Tells of each row what becomes of it, as the shop is now. Writes nothing. */
  examine(place: Examination, rows: readonly ImportRow[]): Promise<Finding[]>;
}
