import type { JsonObject } from '#core/data/json.ts';
import type { Text, Translate } from '#core/l10n/text.ts';
import type { lacksRowsProvider } from '#core/sync/arriving.ts';

export type ExportColumnType =
  'text' | 'integer' | 'number' | 'money' | 'percent' | 'date' | 'datetime' | 'boolean';

/** The value of a cell: amounts in centimes, rates in basis points, times in milliseconds since the epoch. */
export type Cell = string | number | boolean | null | undefined;

type Value<Row, Kind extends Cell> = (row: Row, t: Translate) => Kind | null | undefined;

/** A column of an exported list. Without a type it holds text. */
export type ExportColumn<Row> = { readonly title: Text } & (
  | { readonly type?: 'text'; readonly value: Value<Row, string> }
  | { readonly type: Exclude<ExportColumnType, 'text' | 'boolean'>; readonly value: Value<Row, number> }
  | { readonly type: 'boolean'; readonly value: Value<Row, boolean> }
);

/**
 * Describes how a list is written into a spreadsheet file. Declare it next to the columns that the screen shows.
 *
 *     export const customerExport: ExportTable<CustomerSummary> = {
 *       name: 'clients',
 *       columns: [
 *         { title: texts.name, value: (customer) => customer.name },
 *         { title: texts.kind, value: (customer, t) => t(customerTypes.labels[customer.type]) },
 *         { title: texts.balance, type: 'money', value: (customer) => customer.balance },
 *         { title: texts.lastVisit, type: 'date', value: (customer) => customer.lastVisitAt },
 *       ],
 *     };
 */
export interface ExportTable<Row> {
  /** The name of the file and its sheet, in every language. */
  readonly name: string;
  readonly columns: readonly ExportColumn<Row>[];
  /** Whether rows are still on their way, if it is not those of the member's branches alone. */
  readonly lacks?: typeof lacksRowsProvider;
  /** Says how the server can write the list from all of its rows. If it fails, the device writes it. */
  readonly server?: ServerExport;
}

interface ServerExport {
  readonly resource: string;
  readonly columns: readonly string[];
  /** The list's filters; undefined if the server cannot filter that way. */
  readonly filters: JsonObject | undefined;
}
