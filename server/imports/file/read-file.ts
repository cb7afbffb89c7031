import type { ImportEncoding } from '#core/codes/imports.ts';
import { decodeText, encodingOf } from './encoding.ts';
import { readCsv } from './read-csv.ts';
import { readWorkbook } from './read-workbook.ts';
import { type ImportTable, tableOf, UnusableFile } from './table.ts';

interface ReadFile extends ImportTable {
  /** Only for text files. */
  readonly encoding: ImportEncoding | undefined;
  readonly unreadSheets?: readonly string[];
}

const MOST_BYTES = 10 * 1_048_576;

/**
 * Reads an Excel or CSV file, recognised by its contents. `chosen` is the encoding that the user selected for a text
 * file.
 */
export async function readImportFile(bytes: Uint8Array, chosen?: ImportEncoding): Promise<ReadFile> {
  if (bytes.length > MOST_BYTES) throw new UnusableFile('too_large');
  const mark = Buffer.from(bytes.subarray(0, 4)).toString('hex');
  if (mark === '504b0304') return { ...(await readWorkbook(bytes)), encoding: undefined };
  // The mark of an old Excel file (.xls), or of one with a password.
  if (mark === 'd0cf11e0') throw new UnusableFile('protected');
  if (mark === '25504446') throw new UnusableFile('other_kind');
  const encoding = chosen ?? encodingOf(bytes);
  const text = decodeText(bytes, encoding);
  // Many programs call a web page or an XML file `.xls`, and Excel opens it.
  if (/^\s*<[?!a-z]/i.test(text)) throw new UnusableFile('protected');
  return { ...tableOf(await readCsv(text)), encoding };
}
