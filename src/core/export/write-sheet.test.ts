/*
 * Checks the CSV and Excel writers on one small table of sales, declared with a title per language
 * and a value function per column. Rows go through `sheetOf` with a language and a fixed zone. The
 * tests then compare the written text: whole lines or pieces of the CSV, and fragments of the
 * unzipped XML for workbooks.
 */
import { expect, it } from 'vitest';
import { type Language, text } from '#core/l10n/text.ts';
import { unzip } from '#core/zip/test-unzip.ts';
import type { ExportTable } from './export-table.ts';
import { type SheetLocale, sheetOf } from './sheet.ts';
import { writeCsv } from './write-csv.ts';
import { writeXlsx } from './write-xlsx.ts';

interface Sale {
  customer: string | null;
  total?: number;
  /** 00:30 on 2 March in Algiers, still the day before by universal time. */
  soldAt?: number;
  paid?: boolean;
}

const sales: ExportTable<Sale> = {
  name: 'ventes',
  columns: [
    { title: text('Client; nom', 'Customer, name', 'الزبون'), value: ({ customer }) => customer },
    { title: text('Total', 'Total', 'المجموع'), type: 'money', value: ({ total }) => total },
    { title: text('Jour', 'Day', 'اليوم'), type: 'date', value: ({ soldAt }) => soldAt },
    { title: text('Heure', 'Time', 'الوقت'), type: 'datetime', value: ({ soldAt }) => soldAt },
    { title: text('Payé', 'Paid', 'مدفوع'), type: 'boolean', value: ({ paid }) => paid },
  ],
};

/**
 * Amounts are in hundredths: 123_456 becomes 1234,56 and -5 becomes -0,05. The second sale has
 * neither a name nor a time, so those cells must stay empty.
 */
const rows: Sale[] = [
  { customer: 'Amel "Mimi" <B&B>', total: 123_456, soldAt: Date.UTC(2026, 2, 1, 23, 30), paid: true },
  { customer: null, total: -5, paid: false },
];

const locale = (language: Language): SheetLocale => ({ language, zone: 'Africa/Algiers' });

function csv(language: Language, sold = rows): string {
  const bytes = writeCsv(sheetOf(sales, sold, locale(language)), locale(language));
  // Without `ignoreBOM` the decoder would drop the leading mark, and the test could not see that
  // it was written.
  return new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes);
}

it('writes CSV as spreadsheet programs of each language read it', () => {
  expect(csv('fr')).toBe(
    '\ufeff"Client; nom";Total;Jour;Heure;Payé\r\n' +
      '"Amel ""Mimi"" <B&B>";1234,56;2026-03-02;2026-03-02 00:30;1\r\n' +
      ';-0,05;;;0\r\n',
  );
  expect(csv('en')).toContain('"Customer, name",Total');
  expect(csv('ar')).toContain('"Amel ""Mimi"" <B&B>",1234.56,');
});

// The commas in the sixth name separate nothing in the French file, yet the formula after the
// first one is still guarded.
it.each([
  ['=HYPERLINK("http://x")', `"'=HYPERLINK(""http://x"")"`],
  ['@SUM(1)', "'@SUM(1)"],
  ["+cmd|' /C calc'!A0", "'+cmd|' /C calc'!A0"],
  ['+213 555 12 34 56', '+213 555 12 34 56'],
  ['Amel = Mimi', 'Amel = Mimi'],
  ['Amel,=1+1,+213 555', "Amel,'=1+1,+213 555"],
  ['Amel\n=1+1', `"Amel\n'=1+1"`],
])('runs nothing that a customer is called: %s', (customer, expected) => {
  // The line break before and the separator after pin the whole cell, so an apostrophe too many
  // fails just like one too few.
  expect(csv('fr', [{ customer }])).toContain(`\n${expected};`);
});

it('writes workbooks whose amounts and dates are numbers', async () => {
  const sheet = sheetOf(sales, rows, locale('ar'));
  // The slash and the colon each become a space, which leaves two spaces before `retours`.
  const workbook = await writeXlsx([sheet, { ...sheet, name: 'B/B: retours' }], locale('ar'));
  const written = unzip(workbook, 'xl/worksheets/sheet1.xml');
  expect(written).toContain('<sheetView rightToLeft="1" ');
  expect(written).toContain('Amel &quot;Mimi&quot; &lt;B&amp;B&gt;</t></is></c><c><v>1234.56</v></c>');
  // 2 March 2026 is the day 46,083 of Excel.
  expect(written).toContain('<v>46083</v></c><c s="3"><v>46083.02083333333</v></c><c t="b"><v>1</v></c>');
  expect(unzip(workbook, 'xl/workbook.xml')).toContain('name="B B  retours"');
});
