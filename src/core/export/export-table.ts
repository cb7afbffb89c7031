import type { JsonObject } from '#core/data/json.ts';
import type { Text, Translate } from '#core/l10n/text.ts';

export type ExportColumnType =
  'text' | 'integer' | 'number' | 'money' | 'percent' | 'date' | 'datetime' | 'boolean';

/** What a cell holds: amounts in centimes, rates in basis points, moments in milliseconds since the epoch. */
export type Cell = string | number | boolean | null | undefined;

type Value<Row, Kind extends Cell> = (row: Row, t: Translate) => Kind | null | undefined;

/** A column of an exported list. Without a type it holds text. */
export type ExportColumn<Row> = { readonly title: Text } & (
  | { readonly type?: 'text'; readonly value: Value<Row, string> }
  | { readonly type: Exclude<ExportColumnType, 'text' | 'boolean'>; readonly value: Value<Row, number> }
  | { readonly type: 'boolean'; readonly value: Value<Row, boolean> }
);

/**
 * How a list is written into a file for a spreadsheet program. Declare it beside the columns that the screen shows.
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
  /** What the file and its sheet are called, in every language. */
  readonly name: string;
  readonly columns: readonly ExportColumn<Row>[];
  /** Where the server can write the list too, from all the rows that it has. The device does when it does not. */
  readonly server?: ServerExport;
}

interface ServerExport {
  readonly resource: string;
  readonly columns: readonly string[];
  /** What the list is filtered by; nothing when the server cannot filter like that. */
  readonly filters: JsonObject | undefined;
}
