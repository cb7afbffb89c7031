import { cleanedText } from '#core/data/cleaned-text.ts';
import { MOST_COLUMNS, MOST_ROWS, type TableRow, UnusableFile } from './table.ts';

/** Many times what 20,000 rows take. A small archive can hold far more, and would fill the memory. */
const MOST_UNPACKED = 100 * 1_048_576;

/** What the largest table has. One cell at the end of each row makes the reader put thousands before it. */
const MOST_CELLS = MOST_ROWS * MOST_COLUMNS;

/** Sheets that are looked through for a table. */
const MOST_SHEETS = 10;

/** The rows of a workbook's first sheet that has a table: before it there may be a cover, or an empty one. */
export async function readWorkbook(bytes: Uint8Array): Promise<TableRow[]> {
  if (unpackedSize(bytes) > MOST_UNPACKED) throw new UnusableFile('too_large');
  let first: TableRow[] = [];
  for (let sheet = 0; sheet < MOST_SHEETS; sheet++) {
    const rows = await readSheet(bytes, sheet);
    if (rows.filter(({ cells }) => cells.filter(Boolean).length > 1).length > 1) return rows;
    if (rows.length > first.length) first = rows;
  }
  return first;
}

/** Read in portions: others are answered meanwhile. */
async function readSheet(bytes: Uint8Array, sheet: number): Promise<TableRow[]> {
  const { streamXlsxRows } = await import('hucre/xlsx');
  const rows: TableRow[] = [];
  let read = 0;
  try {
    for await (const { index, values } of streamXlsxRows(bytes, { sheet })) {
      read += 1 + values.length;
      if (read > MOST_CELLS) throw new UnusableFile('too_large');
      const cells = values.slice(0, MOST_COLUMNS).map((value) => cleanedText(textOf(value)).trim());
      if (cells.some(Boolean)) rows.push({ line: index + 1, cells });
      // Some lines above the table say what it is.
      if (rows.length > MOST_ROWS + 10) throw new UnusableFile('too_many_rows');
    }
  } catch (error) {
    throw error instanceof UnusableFile ? error : new UnusableFile('unreadable', error);
  }
  return rows;
}

function textOf(value: unknown): string {
  if (value === null || value === undefined) return '';
  if (value instanceof Date) return dateText(value);
  if (typeof value === 'number') return numberText(value);
  return String(value);
}

/** Excel knows no time zones: a date is what was typed. */
function dateText(date: Date): string {
  if (Number.isNaN(date.getTime())) return '';
  const [day = '', time = ''] = date.toISOString().split('T');
  const written = day.split('-').reverse().join('/');
  return time.startsWith('00:00') ? written : `${written} ${time.slice(0, 5)}`;
}

/** Without the last digits of a sum such as 0.1 + 0.2, and never in a form that reads as thousands. */
function numberText(value: number): string {
  const rounded = Number(value.toPrecision(15));
  const text = Math.abs(rounded) < 1e21 ? rounded.toLocaleString('en', plain) : String(rounded);
  return /\.\d{3}$/.test(text) ? `${text}0` : text;
}

const plain = { useGrouping: false, maximumFractionDigits: 10 } as const;

const DIRECTORY_END = 0x06054b50;
const DIRECTORY_ENTRY = 0x02014b50;

/** What an archive says that its files take once unpacked. Its reader takes no byte more of any of them. */
function unpackedSize(bytes: Uint8Array): number {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  let end = bytes.length - 22;
  while (end >= 0 && view.getUint32(end, true) !== DIRECTORY_END) end--;
  if (end < 0) throw new UnusableFile('unreadable');
  let total = 0;
  let at = view.getUint32(end + 16, true);
  while (at + 46 <= end && view.getUint32(at, true) === DIRECTORY_ENTRY) {
    const packed = view.getUint32(at + 20, true);
    const unpacked = view.getUint32(at + 24, true);
    if (packed > 0 && unpacked === 0) throw new UnusableFile('unreadable');
    total += unpacked;
    at += 46 + view.getUint16(at + 28, true) + view.getUint16(at + 30, true) + view.getUint16(at + 32, true);
  }
  return total;
}
