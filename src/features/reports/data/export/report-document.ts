/*
 * Lays out a report as an A4 document for paper. Sections without rows and charts are dropped
 * first, then come the shop, the title, the period and filters, the time of printing and the
 * blocks of the sections. Figures are turned into text with the same writer as the text cells of
 * the workbook, so both files word them alike. The reader's language and formats travel along in
 * the report object, so nothing here depends on a global setting.
 */
import type { Formats } from '#core/l10n/formats.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { shownOf } from '#core/l10n/messages.ts';
import { type Language, type Text, type Translate, text } from '#core/l10n/text.ts';
import type { Period } from '#core/time/period.ts';
import { docBlocks, docFigure, docSpacer, docTable, docText } from '#documents/blocks.ts';
import type { DocBlock, PaperDocument } from '#documents/document.ts';
import { columnTitle, isAmount, type ReportSection, titleOf } from '../report/sections.ts';
import { writeFigure } from '../report/write-figure.ts';
import { standsInFile } from './report-sheets.ts';

const madeOn = text('Édité le {date}', 'Printed on {date}', 'حُرّر في {date}');

interface ReportOnPaper {
  readonly shopName: string;
  readonly title: Text;
  /** Undefined for reports on the present state. */
  readonly period: Period | undefined;
  /** The descriptions of its filters: `Technicien : Karim` */
  readonly filters: readonly string[];
  readonly sections: readonly ReportSection[];
  /**
   * Passed in instead of read from the clock, so the same report gives the same document.
   */
  readonly now: number;
  readonly language: Language;
  readonly t: Translate;
  readonly format: Formats;
}

/** With more columns, the page is in landscape format. */
const MOST_UPRIGHT = 7;

export function reportDocument(report: ReportOnPaper): PaperDocument {
  const { shopName, title, period, filters, now, language, t, format } = report;
  const sections = report.sections.filter(standsInFile);
  // Stays undefined without a period, and the filter on the next line then removes it from the
  // facts.
  const days = period && `${format.day(period.from)} – ${format.day(period.to)}`;
  const facts = [days, ...filters].filter((fact) => fact !== undefined).map(inOwnDirection);
  // One wide table turns the whole document: 7 columns stay upright, 8 lie. Tiles don't count,
  // however many figures they have, because they are not set side by side as columns of a table.
  return {
    size: 'a4',
    isLying: sections.some(({ look, columns }) => look === 'table' && columns.length > MOST_UPRIGHT),
    language,
    bilingual: false,
    reference: t(title),
    duplicateMark: undefined,
    blocks: docBlocks(
      docText(shopName, { style: 'small' }),
      docText(t(title), { style: 'huge' }),
      facts.length > 0 && docText(facts.join(' · ')),
      docText(t(madeOn, { date: format.dateTime(now) }), { style: 'small' }),
      sections.flatMap((section) => [docSpacer(3), ...sectionBlocks(section, report)]),
    ),
  };
}

function sectionBlocks(section: ReportSection, { t, format }: ReportOnPaper): DocBlock[] {
  // Without `first`, the section is printed in full. With 200 rows and a `first` of 50, 50 are
  // printed and a small line below tells 50 of 200.
  const { look, columns, note, first = section.rows.length } = section;
  const rows = section.rows.slice(0, first);
  const title = titleOf(section);
  const titles = columns.map((column) => t(columnTitle(column)));
  // Written after the cut, so rows that are left out don't influence the widths of the columns.
  const lines = rows.map(({ figures }) => figures.map((figure) => writeFigure(figure, t, format)));
  // Tiles pair each title with the figure at the same index in the first row. That row must exist,
  // which is why `standsInFile` has to drop empty sections before this runs.
  const tiles = look === 'tiles' ? titles.map((name, index) => [name, lines[0]![index]!]) : lines;
  return docBlocks(
    title && docText(t(title), { style: 'title' }),
    look === 'table'
      ? docTable({
          header: titles,
          rows: lines.map((cells) => ({ cells })),
          weights: titles.map((name, index) =>
            widthOf([...name.split(' '), ...lines.map((cells) => cells[index]!)]),
          ),
          endAligned: columns.flatMap(({ kind }, index) => (isAmount(kind) ? index : [])),
        })
      : tiles.map(([name = '', value = '']) => docFigure(name, value)),
    rows.length < section.rows.length &&
      docText(
        t(shownOf, { shown: format.quantity(rows.length), total: format.quantity(section.rows.length) }),
        { style: 'small' },
      ),
    note && docText(t(note), { style: 'small' }),
  );
}

/** The width of a column relative to others, estimated from its texts. */
function widthOf(texts: readonly string[]): number {
  // Keeps a column of short figures readable and one long text from squeezing the others. Titles
  // arrive split into words, since they can wrap, but cells arrive whole: "Parts margin" above a
  // cell of 12 characters weighs 12, a cell of 40 weighs 28, and a column of single digits under a
  // short title weighs 6.
  return Math.min(28, Math.max(6, ...texts.map(({ length }) => length)));
}
