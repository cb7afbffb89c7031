import { cleanedText } from '#core/data/cleaned-text.ts';
import { codeFormats } from './code-formats.ts';
import { readApart } from './read-apart.ts';
import { lettersOf, MOST_ROWS, type TableRow, UnusableFile } from './table.ts';
import { type Files, filesIn, isHidden, sheetsIn } from './workbook-xml.ts';

/** Far more than 20,000 rows need. A small archive could unpack to much more and fill the memory. */
const MOST_UNPACKED = 100 * 1_048_576;

/** How many sheets are searched for a table. */
const MOST_SHEETS = 10;

/** The rows of the first visible sheet that contains a table. Sheets before it may be empty or a cover page. */
export async function readWorkbook(bytes: Uint8Array): Promise<TableRow[]> {
  if (unpackedSize(bytes) > MOST_UNPACKED) throw new UnusableFile('too_large');
  try {
    return await findTable(bytes, await filesIn(bytes));
  } catch (error) {
    throw error instanceof UnusableFile ? error : new UnusableFile('unreadable', error);
  }
}

async function findTable(bytes: Uint8Array, files: Files): Promise<TableRow[]> {
  const sheets = await sheetsIn(files);
  // Some programs list the sheets in a place that only the reader finds.
  const count = Math.min(sheets.length || MOST_SHEETS, MOST_SHEETS);
  let first: TableRow[] = [];
  for (let sheet = 0; sheet < count; sheet++) {
    if (isHidden(sheets[sheet] ?? '')) continue;
    const rows = await readSheet(bytes, files, sheet);
    if (rows.filter(({ cells }) => cells.filter(Boolean).length > 1).length > 1) return rows;
    if (rows.length > first.length) first = rows;
  }
  return first;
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
