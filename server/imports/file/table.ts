/** What stands in a file that somebody imports, as text. */
export interface ImportTable {
  /** Each under a name of its own. */
  readonly header: readonly string[];
  readonly rows: readonly TableRow[];
}

export interface TableRow {
  /** Where it stands in the file, as a spreadsheet counts. */
  readonly line: number;
  readonly cells: readonly string[];
}

/** A file with which nothing can be done. */
export type FileFault = 'too_large' | 'too_many_rows' | 'empty' | 'unreadable' | 'protected' | 'other_kind';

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

/** Finds the line that names the columns, and what stands below it. */
export function tableOf(lines: readonly TableRow[]): ImportTable {
  const filled = lines.filter(({ cells }) => cells.some(Boolean));
  // Above the table there may be a title, and the date at its other end.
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

/** A column without a name has its letters, and the second of the same name a number. */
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
function lettersOf(place: number): string {
  const last = String.fromCharCode(65 + (place % 26));
  return place < 26 ? last : lettersOf(Math.floor(place / 26) - 1) + last;
}
