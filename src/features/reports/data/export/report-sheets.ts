import type { Cell, ExportColumnType } from '#core/export/export-table.ts';
import type { Sheet } from '#core/export/sheet.ts';
import type { Formats } from '#core/l10n/formats.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { Translate } from '#core/l10n/text.ts';
import { startOfDay } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { nothingFound } from '../../texts.ts';
import {
  columnTitle,
  type Figure,
  type FigureKind,
  type ReportSection,
  titleOf,
} from '../report/sections.ts';
import { inAll } from '../report/titles.ts';
import { writeFigure } from '../report/write-figure.ts';

/**
 * The figures that are written as numbers or dates, so that a spreadsheet can calculate with them. All others are text.
 */
const types: Partial<Record<FigureKind, ExportColumnType>> = {
  money: 'money',
  count: 'integer',
  decimal: 'number',
  quantity: 'number',
  hours: 'number',
  percent: 'percent',
  date: 'date',
  day: 'date',
};

interface Reader {
  readonly t: Translate;
  readonly format: Formats;
  readonly zone: Zone;
}

/** The sections of a report as sheets of a workbook. */
export function reportSheets(sections: readonly ReportSection[], reader: Reader): Sheet[] {
  const { t } = reader;
  const sheets = sections.filter(standsInFile).map((section) => ({
    name: t(titleOf(section) ?? inAll),
    columns: section.columns.map((column) => ({
      title: t(columnTitle(column)),
      type: types[column.kind] ?? 'text',
    })),
    rows: section.rows.map(({ figures }) => figures.map((figure) => cellOf(figure, reader))),
  }));
  if (sheets.length > 0) return sheets;
  // Spreadsheet programs take a workbook without a sheet for damaged.
  return [{ name: t(inAll), columns: [{ title: t(nothingFound), type: 'text' }], rows: [] }];
}

/** Charts are left out, because a table beside them contains the same figures. */
export function standsInFile({ look, rows }: ReportSection): boolean {
  return look !== 'chart' && rows.length > 0;
}

function cellOf(figure: Figure, { t, format, zone }: Reader): Cell {
  if (figure.kind === 'day') return figure.value && startOfDay(figure.value, zone);
  if (types[figure.kind]) return figure.value as number | null;
  const isKnown = figure.value !== null || figure.kind === 'technician' || figure.kind === 'category';
  return isKnown ? withoutMarks(writeFigure(figure, t, format)) : null;
}
