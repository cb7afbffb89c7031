import { cleanedText } from '#core/data/cleaned-text.ts';
import { type TableRow, UnusableFile } from './table.ts';

/** As much as a cell of a spreadsheet holds. */
const LONGEST_CELL = 32_767;

export async function readCsv(text: string): Promise<TableRow[]> {
  const { parseCsv } = await import('hucre/csv');
  // Excel can name the separator in a line of its own.
  const [hint = '', named] = /^\ufeff?sep=(.)\r?\n/i.exec(text) ?? [];
  const beginning = text.slice(0, 20_000);
  const delimiter = named ?? likeliest((each) => parseCsv(beginning, { delimiter: each }));
  const lines = parseCsv(text.slice(hint.length), { delimiter });
  return lines.map((cells, index) => ({
    line: index + (hint ? 2 : 1),
    cells: cells.map((cell) => {
      // So that Excel leaves a phone number its 0, some programs write it as a formula.
      const written = String(cell ?? '').replace(/^="(.*)"$/, '$1');
      // A quotation mark that never closes takes in all that follows.
      if (written.length > LONGEST_CELL) throw new UnusableFile('unreadable');
      return cleanedText(written).trim();
    }),
  }));
}

const separators = [';', ',', '\t', '|'];

/** What parts most of the first lines. Prices and addresses have commas too, but their column's name has none. */
function likeliest(linesBy: (separator: string) => readonly (readonly unknown[])[]): string {
  const scores = separators.map((separator) => {
    const parted = linesBy(separator)
      .slice(0, 10)
      .filter((cells) => cells.length > 1);
    return parted.length * 1000 + (parted[0]?.length ?? 0);
  });
  return separators[scores.indexOf(Math.max(...scores))]!;
}
