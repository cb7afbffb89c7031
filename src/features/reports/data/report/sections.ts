import type { CaseStatus } from '#core/codes/cases.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Day } from '#core/time/day.ts';
import { type FigureName, figureTitles, type SectionName, sectionTitles } from './titles.ts';

/** What a figure is, by which it is written, compared and put into a file. */
interface Figures {
  /** As somebody typed it, or in the three languages. */
  text: string | Text;
  /** Read from left to right in every language. */
  reference: string;
  phone: string;
  /** Without one, nobody has it. */
  technician: string;
  category: Text;
  list: readonly (string | Text)[];
  /** Centimes. */
  money: number;
  count: number;
  /** With two decimals, whatever they are. */
  decimal: number;
  /** With the decimals that it has. */
  quantity: number;
  /** Basis points. */
  percent: number;
  hours: number;
  /** An instant of that day. */
  date: number;
  day: Day;
  /** Its first day. */
  month: Day;
  method: PaymentMethod;
  status: CaseStatus;
  yesNo: boolean;
  /** Says its title where it is so, and nothing where it is not. */
  mark: boolean;
}

export type FigureKind = keyof Figures;

const amounts: ReadonlySet<FigureKind> = new Set([
  'money',
  'count',
  'decimal',
  'quantity',
  'percent',
  'hours',
]);

/** Amounts are compared by their last digits, which stand under each other. */
export function isAmount(kind: FigureKind): boolean {
  return amounts.has(kind);
}

type OfEachKind<T extends { [Kind in FigureKind]: unknown }> = T[FigureKind];

/** A figure as it stands in a report; `null` is not known. */
export type Figure = OfEachKind<{
  [Kind in FigureKind]: { readonly kind: Kind; readonly value: Figures[Kind] | null };
}>;

interface ColumnLook {
  readonly name: FigureName;
  /** What people owe. */
  readonly owed?: boolean;
  /** The figure that a row is about: it stands at the end of its card on a phone. */
  readonly main?: boolean;
  readonly testId?: string;
}

/**
 * A figure of a section: `{ name: 'share', kind: 'percent', value: ({ share }) => share }`. A value that is `undefined` in
 * all rows is not for this member, and its column is left out.
 */
export type ReportColumn<Row> = OfEachKind<{
  [Kind in FigureKind]: ColumnLook & {
    readonly kind: Kind;
    readonly value: (row: Row) => Figures[Kind] | null | undefined;
  };
}>;

export interface ShownColumn extends ColumnLook {
  readonly kind: FigureKind;
}

export interface ShownRow {
  readonly id: string;
  readonly figures: readonly Figure[];
}

/** Figures that stand together: the same on the screen, on paper and in a file. */
export interface ReportSection extends Options {
  readonly look: 'tiles' | 'table' | 'bars' | 'chart';
  readonly columns: readonly ShownColumn[];
  readonly rows: readonly ShownRow[];
}

interface Options {
  readonly name?: SectionName;
  /** Where it is not called after its name. */
  readonly title?: Text;
  /** Shown as bars above a table: the figure that sizes them. */
  readonly bars?: FigureName;
  /** Behind its title, for what a chart shows already. */
  readonly folded?: boolean;
  /** Stands there without rows too, and its report with it: that there are none is worth knowing. */
  readonly staysEmpty?: boolean;
  /** What somebody has to know to read the figures. */
  readonly note?: Text | undefined;
  readonly testId?: string;
}

interface RowOptions<Row> extends Options {
  readonly rowId?: (row: Row) => string;
}

/** A few figures side by side. */
export function tiles<Row>(
  row: Row,
  columns: readonly ReportColumn<Row>[],
  options?: Options,
): ReportSection {
  return section('tiles', [row], columns, options);
}

/** `table(problems, problemColumns, { name: 'problems', bars: 'count' })` */
export function table<Row>(
  rows: readonly Row[],
  columns: readonly ReportColumn<Row>[],
  options?: RowOptions<Row>,
): ReportSection {
  return section('table', rows, columns, options);
}

/** A bar for each row: its name, and the figure that sizes it. */
export function bars<Row>(
  rows: readonly Row[],
  columns: readonly [ReportColumn<Row>, ReportColumn<Row>],
  options?: RowOptions<Row>,
): ReportSection {
  return section('bars', rows, columns, options);
}

/** Amounts over time: the first column says when. */
export function chart<Row>(
  rows: readonly Row[],
  columns: readonly ReportColumn<Row>[],
  options?: RowOptions<Row>,
): ReportSection {
  return section('chart', rows, columns, options);
}

function section<Row>(
  look: ReportSection['look'],
  rows: readonly Row[],
  columns: readonly ReportColumn<Row>[],
  { rowId, ...options }: RowOptions<Row> = {},
): ReportSection {
  const shown = columns.filter(
    ({ value }) => rows.length === 0 || rows.some((row) => value(row) !== undefined),
  );
  return {
    ...options,
    look,
    columns: shown.map(({ value: _, ...column }) => column),
    rows: rows.map((row, index) => ({
      id: rowId?.(row) ?? String(index),
      figures: shown.map(({ kind, value }) => ({ kind, value: value(row) ?? null }) as Figure),
    })),
  };
}

/** Whether it says anything: a table without rows does not, nor do tiles that are all zero. */
export function hasFigures({ look, rows }: ReportSection): boolean {
  if (look !== 'tiles') return rows.length > 0;
  return rows.some(({ figures }) => figures.some(({ value }) => typeof value === 'number' && value !== 0));
}

export function titleOf({ name, title }: Pick<ReportSection, 'name' | 'title'>): Text | undefined {
  return title ?? (name && sectionTitles[name]);
}

export function columnTitle({ name }: ShownColumn): Text {
  return figureTitles[name];
}
