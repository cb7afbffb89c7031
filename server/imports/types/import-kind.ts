import type { DuplicateStrategy, ImportFieldOf, ImportRowError, ImportType } from '#core/codes/imports.ts';
import type { Reader } from '#core/db/database.ts';
import type { SyncedTable } from '#core/db/table.ts';
import type { Zone } from '#core/time/zone.ts';
import type { ImportWriter } from '../journal/import-writer.ts';
import type { DecimalMark } from '../values/read-values.ts';

/** One row of a file. Its cells are named after the fields that their columns were matched to. */
export interface ImportRow {
  readonly line: number;
  readonly values: Readonly<Record<string, string>>;
  /** The decimal separator of the file's amounts, if it can be recognised. */
  readonly decimalMark: DecimalMark | undefined;
}

export type RowErrors = Readonly<Record<string, readonly ImportRowError[]>>;

/** The result of checking a row. */
export interface Finding {
  readonly outcome: 'created' | 'updated' | 'skipped' | 'refused';
  /** Why the row is refused, or which value it shares with an existing record. */
  readonly errors?: RowErrors;
  /** Whether the record already exists in the shop or in an earlier row. */
  readonly isDuplicate?: boolean;
  /** Writes the record. Where several rows form one record, only the first row has this. */
  write?(writer: ImportWriter): Promise<void>;
}

/** What is needed to check rows. */
export interface Examination {
  readonly tx: Reader;
  readonly tenantId: string;
  readonly now: number;
  readonly zone: Zone;
  readonly strategy: DuplicateStrategy;
  readonly options: { readonly updateQuantities: boolean };
  /** The ids of records that earlier rows of the file will create, by their unique values, such as phone numbers. */
  readonly brought: Map<string, string>;
}

export interface ImportKind<Type extends ImportType = ImportType> {
  readonly type: Type;
  readonly table: SyncedTable;
  /** The fields that need a column. */
  readonly required: readonly ImportFieldOf<Type>[];
  /** What can be done with records that already exist. The first option is the default. */
  readonly strategies: readonly DuplicateStrategy[];
  /** The fields that hold money. */
  readonly amounts?: readonly ImportFieldOf<Type>[];
  /** The field that is the same in all rows of one record. */
  readonly together?: ImportFieldOf<Type>;
  /** Decides what to do with each row, as the shop stands now. Writes nothing. */
  examine(place: Examination, rows: readonly ImportRow[]): Promise<Finding[]>;
}
