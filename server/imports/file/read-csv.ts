import { cleanedText } from '#core/data/cleaned-text.ts';
import { readApart } from './read-apart.ts';
import { type TableRow, UnusableFile } from './table.ts';

export async function readCsv(text: string): Promise<TableRow[]> {
  const { parseCsv } = await import('hucre/csv');
  // Excel files can name the separator in a first line such as `sep=;`.
  const [hint = '', named] = /^\ufeff?sep=(.)\r?\n/i.exec(text) ?? [];
  const beginning = text.slice(0, 20_000);
  const delimiter = named ?? likeliest((each) => parseCsv(beginning, { delimiter: each }));
  const rows: TableRow[] = [];
  let line = hint ? 1 : 0;
  try {
    for await (const { values } of readApart('hucre/csv', text.slice(hint.length), { delimiter })) {
      line++;
      // Some programs write a phone number as the formula `="0555…"`, so that Excel keeps its leading 0. Lists exported here have an
      // apostrophe before what would be run as one, such as the shelf `-A1`.
      const cells = values.map((cell) =>
        cleanedText(String(cell).replace(/^="(.*)"$|^'(?=[=@+-])/, '$1')).trim(),
      );
      if (cells.some(Boolean)) rows.push({ line, cells });
    }
  } catch (error) {
    // A quotation mark that is never closed swallows the rest of the file.
    const isOpen = error instanceof UnusableFile && error.fault === 'long_cell';
    throw isOpen ? new UnusableFile('unreadable', error) : error;
  }
  return rows;
}

const separators = [';', ',', '\t', '|'];

/**
 * The separator that splits most of the first lines. Commas also occur in prices and addresses, but not in the names of
 * columns.
 */
function likeliest(linesBy: (separator: string) => readonly (readonly unknown[])[]): string {
  const scores = separators.map((separator) => {
    const parted = linesBy(separator)
      .slice(0, 10)
      .filter((cells) => cells.length > 1);
    return parted.length * 1000 + (parted[0]?.length ?? 0);
  });
  return separators[scores.indexOf(Math.max(...scores))]!;
}
