import type { CaseStatus } from '#core/codes/cases.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Day } from '#core/time/day.ts';
import { type FigureName, figureTitles, type SectionName, sectionTitles } from './titles.ts';

/** The kinds of figures. They decide how a figure is formatted, sorted and exported. */
interface Figures {
  /** A typed text, or one in three languages. */
  text: string | Text;
  /** Always written from left to right. */
  reference: string;
  phone: string;
  /** The technician's name. Null means that there is none. */
  technician: string;
  category: Text;
  list: readonly (string | Text)[];
  /** In centimes. */
  money: number;
  count: number;
  /** Always with two decimals. */
  decimal: number;
  /** With as many decimals as needed. */
  quantity: number;
  /** In basis points. */
  percent: number;
  hours: number;
  /** A moment, shown as its day. */
  date: number;
  day: Day;
  /** The first day of the month. */
  month: Day;
  method: PaymentMethod;
  status: CaseStatus;
  yesNo: boolean;
  /** Shows the column's title if true, and nothing if false. */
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

/** Whether a figure is an amount, which is aligned to the right so that digits can be compared. */
export function isAmount(kind: FigureKind): boolean {
  return amounts.has(kind);
}

type OfEachKind<T extends { [Kind in FigureKind]: unknown }> = T[FigureKind];

/** A figure in a report. Null means unknown. */
export type Figure = OfEachKind<{
  [Kind in FigureKind]: { readonly kind: Kind; readonly value: Figures[Kind] | null };
}>;

interface ColumnLook {
  readonly name: FigureName;
  /** Marks an amount that somebody owes. */
  readonly owed?: boolean;
  /** The most important figure of a row. On a phone it stands at the end of its card. */
  readonly main?: boolean;
  /** Names the row together with the first column, as a model does after its brand. */
  readonly inName?: boolean;
  readonly testId?: string;
}

/**
 * A column of a section: `{ name: 'share', kind: 'percent', value: ({ share }) => share }`. If the value is `undefined`
 * in all rows, the member may not see it, and the column is left out.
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

/** A group of figures, which is the same on the screen, on paper and in files. */
export interface ReportSection extends Options {
  readonly look: 'tiles' | 'table' | 'bars' | 'chart';
  readonly columns: readonly ShownColumn[];
  readonly rows: readonly ShownRow[];
}

interface Options {
  readonly name?: SectionName;
  /** Only if the title differs from the one that belongs to `name`. */
  readonly title?: Text;
  /** Shows the rows as bars above the table. This figure determines their length. */
  readonly bars?: FigureName;
  /** Hidden until the title is tapped, for tables that repeat a chart. */
  readonly folded?: boolean;
  /** Shown even without rows, because it is worth knowing that there are none. */
  readonly staysEmpty?: boolean;
  /** How many rows are enough at first, and on paper. The others follow on request, and stand in workbooks. */
  readonly first?: number;
  /** An explanation of the figures. */
  readonly note?: Text | undefined;
  readonly testId?: string;
}

interface RowOptions<Row> extends Options {
  readonly rowId?: (row: Row) => string;
}

/** Single figures, side by side. */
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

/** A bar for each row. The first column is its name, and the second one determines its length. */
export function bars<Row>(
  rows: readonly Row[],
  columns: readonly [ReportColumn<Row>, ReportColumn<Row>],
  options?: RowOptions<Row>,
): ReportSection {
  return section('bars', rows, columns, options);
}

/** Amounts over time. The first column is the date. */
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

/** Whether a section has anything to show. Tables without rows do not, and neither do tiles that are all 0. */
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
