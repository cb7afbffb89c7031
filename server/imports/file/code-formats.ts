import { UnusableFile } from './table.ts';
import { attribute, type Files, sheetsIn, tags, textOf, textsOf } from './workbook-xml.ts';

/** The number formats of cells, by their names: `B12`. */
type CellFormats = ReadonlyMap<string, string>;

/** Each file is searched once from its start to its end, whatever is in it. */
const LONGEST_TEXT = 1_000_000;
const LONGEST_FORMAT = 255;

/**
 * The cells whose number format keeps leading zeros, such as `000000`. Their codes are shown as `000123`, and stored as
 * 123. The reader of workbooks knows no formats, so the files in the archive are searched for them.
 */
export async function codeFormats(files: Files, sheet: number): Promise<CellFormats> {
  const found = new Map<string, string>();
  const formats = await formatsByStyle(files);
  const cells = formats.size > 0 && files.get(await pathOf(files, sheet));
  if (!cells) return found;
  let rest = '';
  for await (const piece of textsOf(cells)) {
    const text = rest + piece;
    const end = text.lastIndexOf('<');
    for (const attributes of tags(text.slice(0, end), 'c')) {
      const format = formats.get(attribute(attributes, 's'));
      if (format) found.set(attribute(attributes, 'r'), format);
    }
    rest = text.slice(end);
    if (rest.length > LONGEST_TEXT) throw new UnusableFile('unreadable');
  }
  return found;
}

/** The formats that keep zeros, by the numbers that cells call them by. */
async function formatsByStyle(files: Files): Promise<ReadonlyMap<string, string>> {
  const styles = await textOf(files, 'xl/styles.xml');
  const formats = new Map(
    tags(styles, 'numFmt').map((format) => [attribute(format, 'numFmtId'), attribute(format, 'formatCode')]),
  );
  const [, cellStyles = ''] = styles.split(/<\/?(?:\w+:)?cellXfs\b/, 2);
  return new Map(
    tags(cellStyles, 'xf').flatMap((style, number) => {
      const format = formats.get(attribute(style, 'numFmtId')) ?? '';
      return keepsZeros(format) ? [[String(number), format]] : [];
    }),
  );
}

/** `000000`, `"ECR-"0000` and `0000-000`, but not `0`, `0.00` or `#,##0`. */
function keepsZeros(format: string): boolean {
  if (format.length > LONGEST_FORMAT) return false;
  const digits = format
    .split(';', 1)[0]!
    .replace(/"[^"]*"|\\.|\[[^\]]*\]/g, '')
    .replace(/[^0#?.,%E]/g, '');
  return /^0[0#]+$/.test(digits);
}

async function pathOf(files: Files, sheet: number): Promise<string> {
  const wanted = (await sheetsIn(files))[sheet] ?? '';
  const links = tags(await textOf(files, 'xl/_rels/workbook.xml.rels'), 'Relationship');
  const link = links.find((one) => attribute(one, 'Id') === attribute(wanted, '\\w+:id')) ?? '';
  const target = attribute(link, 'Target');
  return target.startsWith('/') ? target.slice(1) : `xl/${target}`;
}
