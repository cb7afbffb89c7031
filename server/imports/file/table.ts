/** The table of an imported file. All cells are text. */
export interface ImportTable {
  /** The column names, each of them unique. */
  readonly header: readonly string[];
  readonly rows: readonly TableRow[];
}

export interface TableRow {
  /** The row's number in the spreadsheet. Those of a further sheet go on after the last of the one before. */
  readonly line: number;
  readonly cells: readonly string[];
}

/** Why a file cannot be imported. */
export type FileFault =
  'too_large' | 'too_many_rows' | 'long_cell' | 'empty' | 'unreadable' | 'protected' | 'other_kind';

export class UnusableFile extends Error {
  override name = 'UnusableFile';
  readonly fault: FileFault;

  constructor(fault: FileFault, cause?: unknown) {
    super(fault, { cause });
    this.fault = fault;
  }
}

export const MOST_ROWS = 20_000;
export const MOST_COLUMNS = 200;

/** Finds the row with the column names, and the rows below it. */
export function tableOf(lines: readonly TableRow[]): ImportTable {
  const filled = lines.filter(({ cells }) => cells.some(Boolean));
  // Rows above the table, such as a title with a date, fill only a few cells.
  const widths = filled.slice(0, 10).map(({ cells }) => cells.filter(Boolean).length);
  const start = widths.findIndex((width) => width > Math.max(...widths) / 2);
  const [head, ...rows] = filled.slice(Math.max(0, start));
  if (!head || rows.length === 0) throw new UnusableFile('empty');
  if (rows.length > MOST_ROWS) throw new UnusableFile('too_many_rows');
  const longest = rows.reduce((most, { cells }) => Math.max(most, cells.length), head.cells.length);
  const width = Math.min(MOST_COLUMNS, longest);
  const places = Array.from({ length: width }, (_, place) => place).filter(
    (place) => head.cells[place] || rows.some(({ cells }) => cells[place]),
  );
  return {
    header: namesOf(head.cells, places),
    rows: rows.map(({ line, cells }) => ({ line, cells: places.map((place) => cells[place] ?? '') })),
  };
}

/** Adds the rows of a table with the same columns, in whatever order. Undefined if it has others, or too many rows. */
export function joinTables(table: ImportTable, other: ImportTable): ImportTable | undefined {
  const plain = (name: string) => name.toLowerCase();
  const names = other.header.map(plain);
  const places = table.header.map((name) => names.indexOf(plain(name)));
  const isSame = names.length === places.length && !places.includes(-1);
  if (!isSame || table.rows.length + other.rows.length > MOST_ROWS) return undefined;
  const last = table.rows.at(-1)?.line ?? 0;
  const added = other.rows.map(({ line, cells }) => ({
    line: last + line,
    cells: places.map((place) => cells[place] ?? ''),
  }));
  return { header: table.header, rows: [...table.rows, ...added] };
}

/** Names a column without a name after its letter, and numbers repeated names. */
function namesOf(head: readonly string[], places: readonly number[]): string[] {
  const names = new Set<string>();
  for (const place of places) {
    const name = head[place]?.replace(/\s+/g, ' ').slice(0, 100) || lettersOf(place);
    let free = name;
    for (let number = 2; names.has(free); number++) free = `${name} (${number})`;
    names.add(free);
  }
  return [...names];
}

/** `A` for the first column, `AA` for the 27th. */
export function lettersOf(place: number): string {
  const last = String.fromCharCode(65 + (place % 26));
  return place < 26 ? last : lettersOf(Math.floor(place / 26) - 1) + last;
}
