import { cleanedText } from '#core/data/cleaned-text.ts';
import { codeFormats } from './code-formats.ts';
import { readApart } from './read-apart.ts';
import {
  type ImportTable,
  joinTables,
  lettersOf,
  MOST_ROWS,
  type TableRow,
  tableOf,
  UnusableFile,
} from './table.ts';
import { attribute, type Files, filesIn, isHidden, sheetsIn } from './workbook-xml.ts';

/** Far more than 20,000 rows need. A small archive could unpack to much more and fill the memory. */
const MOST_UNPACKED = 100 * 1_048_576;

/** How many sheets are read. */
const MOST_SHEETS = 50;

export interface Workbook extends ImportTable {
  /** The names of the sheets whose tables are not part of this one. */
  readonly unreadSheets: readonly string[];
}

/**
 * The table of the first visible sheet that contains one, with the rows of all others that have its columns: many shops keep a
 * sheet for each brand. Empty sheets and cover pages are left out.
 */
export async function readWorkbook(bytes: Uint8Array): Promise<Workbook> {
  if (unpackedSize(bytes) > MOST_UNPACKED) throw new UnusableFile('too_large');
  try {
    return await readTables(bytes, await filesIn(bytes));
  } catch (error) {
    throw error instanceof UnusableFile ? error : new UnusableFile('unreadable', error);
  }
}

async function readTables(bytes: Uint8Array, files: Files): Promise<Workbook> {
  const sheets = await sheetsIn(files);
  const unreadSheets: string[] = [];
  let table: ImportTable | undefined;
  let longest: TableRow[] = [];
  // Some programs list the sheets in a place that only the reader finds.
  for (let sheet = 0; sheet < (sheets.length || MOST_SHEETS); sheet++) {
    const attributes = sheets[sheet] ?? '';
    if (isHidden(attributes)) continue;
    if (!table) {
      const rows = await readSheet(bytes, files, sheet);
      if (isTable(rows)) table = tableOf(rows);
      else if (rows.length > longest.length) longest = rows;
      if (table && sheets.length === 0) break;
      continue;
    }
    const other = sheet < MOST_SHEETS && (await readOther(bytes, files, sheet));
    const joined = other && joinTables(table, other);
    if (joined) table = joined;
    else if (other !== undefined) unreadSheets.push(attribute(attributes, 'name'));
  }
  return { ...(table ?? tableOf(longest)), unreadSheets };
}

const isTable = (rows: readonly TableRow[]) =>
  rows.filter(({ cells }) => cells.filter(Boolean).length > 1).length > 1;

/** Undefined if the sheet contains no table, and false if it cannot be read. The first one can be imported all the same. */
async function readOther(bytes: Uint8Array, files: Files, sheet: number) {
  try {
    const rows = await readSheet(bytes, files, sheet);
    return isTable(rows) ? tableOf(rows) : undefined;
  } catch (error) {
    // Each further sheet of such a file could take as long.
    if (error instanceof UnusableFile && error.fault === 'too_large') throw error;
    return false;
  }
}

async function readSheet(bytes: Uint8Array, files: Files, sheet: number): Promise<TableRow[]> {
  const rows: TableRow[] = [];
  const shownAs = await formatting(files, sheet);
  for await (const { index = 0, values } of readApart('hucre/xlsx', bytes, { sheet })) {
    const cells = values.map((value, place) => cleanedText(textOf(shownAs(value, index, place))).trim());
    if (cells.some(Boolean)) rows.push({ line: index + 1, cells });
    // The 10 extra rows are for titles above the table.
    if (rows.length > MOST_ROWS + 10) throw new UnusableFile('too_many_rows');
  }
  return rows;
}

/** Turns codes into what spreadsheets show: `000123` for a 123 with that number format. */
async function formatting(files: Files, sheet: number) {
  const formats = await codeFormats(files, sheet);
  if (formats.size === 0) return (value: unknown) => value;
  const { formatValue } = await import('hucre');
  return (value: unknown, row: number, column: number) => {
    const format = typeof value === 'number' && formats.get(`${lettersOf(column)}${row + 1}`);
    return format ? formatValue(value, format) : value;
  };
}

function textOf(value: unknown): string {
  if (value === null || value === undefined) return '';
  if (value instanceof Date) return dateText(value);
  if (typeof value === 'number') return numberText(value);
  return String(value);
}

/** Excel dates have no time zone, so the date is taken as it was typed. */
function dateText(date: Date): string {
  if (Number.isNaN(date.getTime())) return '';
  const [day = '', time = ''] = date.toISOString().split('T');
  const written = day.split('-').reverse().join('/');
  return time.startsWith('00:00') ? written : `${written} ${time.slice(0, 5)}`;
}

/** Rounds away errors such as 0.30000000000000004, and avoids forms that could be read as thousands. */
function numberText(value: number): string {
  const rounded = Number(value.toPrecision(15));
  const text = Math.abs(rounded) < 1e21 ? rounded.toLocaleString('en', plain) : String(rounded);
  return /\.\d{3}$/.test(text) ? `${text}0` : text;
}

const plain = { useGrouping: false, maximumFractionDigits: 10 } as const;

const DIRECTORY_END = 0x06054b50;
const DIRECTORY_ENTRY = 0x02014b50;

/** The unpacked size that an archive declares. Its reader never unpacks more than declared. */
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
