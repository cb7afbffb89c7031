/*
 * Runs readImportFile on whole files built in memory, from the guess of the encoding to the
 * finished table. Text files are made byte by byte with the small helpers, workbooks with one of
 * two writers: the app's own export, or the library's where a test needs hidden sheets or number
 * formats. One group of workbooks is put together from raw XML, to reach the limits on reading.
 * The tests share no state, and compare cells as text because that is what both readers return.
 */
import { writeXlsx as writeWorkbook } from 'hucre/xlsx';
import { expect, it } from 'vitest';
import { sheetSchema, workbookFiles } from '#core/export/workbook-files.ts';
import { writeXlsx } from '#core/export/write-xlsx.ts';
import { writeZip } from '#core/zip/write-zip.ts';
import { toWindows1256 } from '../../testing/customer-file.ts';
import { readImportFile } from './read-file.ts';

/**
 * Writes one byte for each character, so `\x9c` becomes the byte 0x9C, which Windows-1252 reads as
 * `œ`.
 */
const latin1 = (text: string) => new Uint8Array(Buffer.from(text, 'latin1'));
const utf8 = (text: string) => new TextEncoder().encode(text);
/**
 * The mark at the start becomes the bytes FF FE. By these decodeText recognises UTF-16, while
 * encodingOf still answers `utf-8`, as the case below expects.
 */
const utf16 = (text: string) => new Uint8Array(Buffer.from(`\ufeff${text}`, 'utf16le'));

// Each case gives a title, the bytes, the expected encoding and the cells below the header. In
// "decimal commas", the semicolon splits three lines into two cells and scores 3002, while the
// comma splits only two lines and scores 2002. In "Arabic Excel", the four letters of the name are
// enough for the rule of three letters in a row.
it.each([
  ['French Excel', latin1('Nom;Prénom\nBéchar;Zoé'), 'windows-1252', [['Béchar', 'Zoé']]],
  ['French signs', latin1('Nom;Prix\nC\x9cur d\x92Or \x96;5 \x80'), 'windows-1252', [['Cœur d’Or –', '5 €']]],
  ['Arabic Excel', toWindows1256('Nom;Ville\nسارة;Sétif'), 'windows-1256', [['سارة', 'Sétif']]],
  ['a mark before it', utf8('\ufeffNom,Ville\nسارة,Sétif'), 'utf-8', [['سارة', 'Sétif']]],
  ['Unicode text', utf16('Nom\tVille\nسارة\tSétif'), 'utf-8', [['سارة', 'Sétif']]],
  ['its separator said', utf8('sep=|\r\nNom|Ville\r\nA;B|C,D'), 'utf-8', [['A;B', 'C,D']]],
  [
    'decimal commas',
    utf8('Nom;Prix\nA;1,5\nB;2,5'),
    'utf-8',
    [
      ['A', '1,5'],
      ['B', '2,5'],
    ],
  ],
  [
    'lines cut short',
    utf8('Nom\tNote\tPrix\nA\tx\t1,5\nB\t2,5'),
    'utf-8',
    [
      ['A', 'x', '1,5'],
      ['B', '2,5', ''],
    ],
  ],
  [
    'lines in cells',
    utf8('Nom;Note\r\n"A ""B""";"un\r\ndeux"\r\n\r\n;\r\n'),
    'utf-8',
    [['A "B"', 'un\ndeux']],
  ],
  ['numbers that must keep their 0', utf8('Nom;Tél\nA;="0555"'), 'utf-8', [['A', '0555']]],
  ['what must not be run', utf8("Nom;Rayon\nA;'-A1"), 'utf-8', [['A', '-A1']]],
  ['what nobody sees', utf8('Nom;Note\n\u202eA\u0007\u0085;=1+1'), 'utf-8', [['A', '=1+1']]],
])('reads a text file with %s', async (_, bytes, encoding, cells) => {
  const file = await readImportFile(bytes);
  expect(file.encoding).toBe(encoding);
  expect(file.rows.map((row) => row.cells)).toEqual(cells);
});

it('is told how a file was written', async () => {
  // A chosen encoding is taken as it is, and encodingOf is not called.
  const file = await readImportFile(toWindows1256('Nom;Ville\nAli;ÙÚ'), 'windows-1252');
  expect(file.encoding).toBe('windows-1252');
});

it.each([
  ['<html><table><tr><td>Nom</td></tr>\n<tr><td>Ali</td></tr></table></html>'],
  ['\ufeff<?xml version="1.0"?>\n<?mso-application progid="Excel.Sheet"?>\n<Workbook></Workbook>'],
])('asks for another format in place of reading the tags of a so-called Excel file: %s', async (page) => {
  await expect(readImportFile(utf8(page))).rejects.toMatchObject({ fault: 'protected' });
});

it('names every column, and finds them below a title', async () => {
  const { header, rows } = await readImportFile(utf8('Mes clients;;;\n\nNom;Tél;Tél;;\nA;1;2;3;\n'));
  expect(header).toEqual(['Nom', 'Tél', 'Tél (2)', 'D']);
  expect(rows).toEqual([{ line: 4, cells: ['A', '1', '2', '3'] }]);
  // The title line has two filled cells here, and must still lose to the header with four.
  const dated = await readImportFile(utf8('Mes clients;;;31/12/2025\nNom;Tél;Ville;Note\nA;1;2;3'));
  expect(dated.header).toEqual(['Nom', 'Tél', 'Ville', 'Note']);
});

/**
 * `t="s"` makes the number a place in the list of shared texts, not a value.
 */
const cell = (text: number) => `<c t="s"><v>${text}</v></c>`;

// XFD is column 16,384, the last in Excel, so 300 such rows make nearly five million cells. In the
// second case, 190,000 cells show the same 30,000 letters.
it.each([
  ['a cell at the far right in each row', '<c r="XFD1"><v>1</v></c>', 300, 'too_large'],
  ['one long text in each cell', cell(0).repeat(10), 19_000, 'too_large'],
  ['a text that no cell can hold', cell(1), 1, 'long_cell'],
])('reads no further than a table can reach, however small the file is: %s', async (_, row, times, fault) => {
  const xml = `<worksheet ${sheetSchema}><sheetData>${`<row>${row}</row>`.repeat(times)}</sheetData></worksheet>`;
  // One text is below the limit of 32,767 letters for a cell and the other above it.
  const texts = [30_000, 40_000].map((length) => `<si><t>${'a'.repeat(length)}</t></si>`);
  // Texts in place of styles.
  const files = Object.entries(workbookFiles([{ name: 'A', xml }])).map(([name, text]) => ({
    name: name.replace('styles', 'sharedStrings'),
    bytes: utf8(
      name.endsWith('styles.xml')
        ? `<sst ${sheetSchema}>${texts.join('')}</sst>`
        : text.replaceAll('styles', 'sharedStrings'),
    ),
  }));
  // Even 19,000 rows are only about 4 MB of XML, so the check of the unpacked size lets them
  // through and the limits on reading have to stop them.
  const workbook = await writeZip(files);
  await expect(readImportFile(workbook)).rejects.toMatchObject({ fault });
});

it('finds the table behind the cover of a workbook', async () => {
  const columns = [
    { title: 'Nom', type: 'text' },
    { title: 'Tél', type: 'text' },
  ] as const;
  // The cover has one column and so no row with two filled cells, which isTable asks for at least
  // twice.
  const sheets = [
    { name: 'Accueil', columns: columns.slice(0, 1), rows: [['Bienvenue']] },
    { name: 'Clients', columns, rows: [['Amel', '0555']] },
  ];
  const workbook = await writeXlsx(sheets, { language: 'fr', zone: 'Africa/Algiers' });
  expect((await readImportFile(workbook)).rows.map(({ cells }) => cells)).toEqual([['Amel', '0555']]);
});

it('reads the sheet that people see, not a hidden one before it', async () => {
  const table = (name: string) => [
    ['Nom', 'Tél'],
    [name, '0555'],
  ];
  // The hidden sheet holds a proper table, so nothing but its being hidden can rule it out.
  const workbook = await writeWorkbook({
    sheets: [
      { name: 'Listes', hidden: true, rows: table('Caché') },
      { name: 'Clients', rows: table('Amel') },
    ],
  });
  expect((await readImportFile(workbook)).rows.map(({ cells }) => cells)).toEqual([['Amel', '0555']]);
});

it('reads all sheets with the same columns, such as one for each brand, and names the others', async () => {
  const workbook = await writeWorkbook({
    sheets: [
      { name: 'Accueil', rows: [['Bienvenue']] },
      {
        name: 'Samsung',
        rows: [
          ['Nom', 'Prix'],
          ['Écran A52', '9000'],
          ['Vitre A52', ''],
        ],
      },
      {
        name: 'Apple',
        rows: [
          ['PRIX', 'Nom'],
          ['15000', 'Écran iPhone 13'],
        ],
      },
      {
        name: 'Clients',
        rows: [
          ['Nom', 'Tél'],
          ['Amel', '0555'],
        ],
      },
    ],
  });
  const { rows, unreadSheets } = await readImportFile(workbook);
  expect(rows).toEqual([
    { line: 2, cells: ['Écran A52', '9000'] },
    { line: 3, cells: ['Vitre A52', ''] },
    { line: 5, cells: ['Écran iPhone 13', '15000'] },
  ]);
  // `Accueil` is not named, since it contains no table that could be missed.
  expect(unreadSheets).toEqual(['Clients']);
});

it('reads numbers and dates of a workbook as they were typed', async () => {
  const columns = [
    { title: 'Nom', type: 'text' },
    { title: 'Code', type: 'number' },
    { title: 'Prix', type: 'number' },
    { title: 'Jour', type: 'date' },
    { title: 'Heure', type: 'datetime' },
  ] as const;
  // Months count from 0, so this is 1 March. Algiers is one hour ahead of UTC, which makes 17:30
  // into 18:30.
  const at = Date.UTC(2026, 2, 1, 17, 30);
  const row = ['0555 <12>', 6_130_012_345_678, 0.1 + 0.2 + 1.025, at, at];
  const workbook = await writeXlsx([{ name: 'A', columns, rows: [[], row] }], {
    language: 'fr',
    zone: 'Africa/Algiers',
  });
  const { rows, encoding } = await readImportFile(workbook);
  expect(encoding).toBeUndefined();
  // With three decimals, the last price could be read as thousands.
  expect(rows).toEqual([
    { line: 3, cells: ['0555 <12>', '6130012345678', '1.3250', '01/03/2026', '01/03/2026 18:30'] },
  ]);
});

it('reads codes with the zeros that spreadsheets show', async () => {
  const formats = ['000000', '"ECR-"0000', '00-00;-00-00', '0.00', '#,##0', '0%'];
  // The keys are row and column counted from 0, so `1,0` is the first cell below the header.
  const cells = new Map(formats.map((numFmt, place) => [`1,${place}`, { value: 1230, style: { numFmt } }]));
  const codes = {
    name: 'Codes',
    rows: [formats.map((_, place) => `C${place}`), formats.map(() => 1230)],
    cells,
  };
  // With a cover in front, the formats must come from the second sheet and not simply from the
  // first.
  const workbook = await writeWorkbook({ sheets: [{ name: 'Accueil', rows: [['Bonjour']] }, codes] });
  const { rows } = await readImportFile(workbook);
  // The last three formats keep no leading zeros, so 1230 stays a bare number, also under `0%`.
  expect(rows).toEqual([{ line: 2, cells: ['001230', 'ECR-1230', '12-30', '1230', '1230', '1230'] }]);
});
