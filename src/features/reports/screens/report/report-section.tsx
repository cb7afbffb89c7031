/*
 * Turns one section of a report into tiles, a chart, bars or a table, according to its `look`.
 * ReportSectionView first settles the special cases, which are tiles without a title and sections
 * without rows. It then builds the figures and puts them in an expander or a plain section. Tiles
 * and Bars read rows by position: the figure at an index belongs to the column at the same index.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { BarList } from '#core/ui/charts/bar-list.tsx';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import { Expander } from '#core/ui/layout/expander.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { columnTitle, type ReportSection, titleOf } from '../../data/report/sections.ts';
import { type FigureName, inAll } from '../../data/report/titles.ts';
import { writeFigure } from '../../data/report/write-figure.ts';
import { nothingFound } from '../../texts.ts';
import { ReportChart } from './report-chart.tsx';
import { ReportTable } from './report-table.tsx';

interface SectionProps {
  section: ReportSection;
  testId: string;
}

export function ReportSectionView({ section, testId }: SectionProps) {
  const t = useText();
  const { look, columns, rows, bars, note, folded, staysEmpty } = section;
  const title = titleOf(section);
  // Tiles without a title are the totals of the report and stand free, without a frame. The label
  // names them instead. This comes before the checks for empty rows, so those do not apply to
  // them.
  if (look === 'tiles' && !title) {
    return (
      <Stack>
        <Tiles section={section} label={t(inAll)} testId={testId} />
        {note && <Note>{t(note)}</Note>}
      </Stack>
    );
  }
  // Must come before the next check, which drops every other section without rows.
  if (rows.length === 0 && staysEmpty) {
    return (
      <Section title={title && t(title)} testId={testId}>
        <Note size="m" testId={`${testId}-empty`}>
          {t(nothingFound)}
        </Note>
      </Section>
    );
  }
  // A chart needs more than one column.
  if (rows.length === 0 || (look === 'chart' && rows.length === 1)) return null;
  // A section of bars is measured by its second column, as the first one holds the names.
  const [, value] = columns;
  // A table may have bars above it, which show its first 12 rows at most in the order of the
  // section, while the table gets all rows.
  const figures = (
    <Stack gap={4}>
      {look === 'tiles' && <Tiles section={section} />}
      {look === 'chart' && <ReportChart section={section} />}
      {look === 'bars' && value && <Bars section={section} by={value.name} />}
      {look === 'table' && bars && <Bars section={section} by={bars} most={12} />}
      {look === 'table' && <ReportTable section={section} testId={testId} />}
      {note && <Note>{t(note)}</Note>}
    </Stack>
  );
  // Folding needs a title, since the title is all that shows while the section is closed. Without
  // one, the section stays open.
  if (folded && title) {
    return (
      <Expander title={t(title)} testId={testId}>
        {figures}
      </Expander>
    );
  }
  return (
    <Section title={title && t(title)} testId={testId}>
      {figures}
    </Section>
  );
}

interface TilesProps {
  section: ReportSection;
  label?: string;
  testId?: string;
}

/**
 * Shows the first row only, with one tile per column. Inside a titled section no testId is passed,
 * so the default is used; the frame around it carries the id of the section.
 */
function Tiles({ section: { columns, rows }, label, testId = 'report-kpis' }: TilesProps) {
  const t = useText();
  const format = useFormats();
  const figures = rows[0]?.figures ?? [];
  return (
    <MetricTiles label={label} testId={testId}>
      {columns.map((column, index) => {
        // Relies on the row having a figure for each column, in the same order.
        const figure = figures[index]!;
        const name = t(columnTitle(column));
        const tileId = column.testId ?? `report-tile-${column.name}`;
        // Amounts keep their number so that the tile can write and colour them. A missing amount
        // is written as text like the other kinds.
        return figure.kind === 'money' && figure.value !== null ? (
          <MetricTile
            key={column.name}
            label={name}
            amount={figure.value}
            tone={column.owed ? 'debt' : 'neutral'}
            testId={tileId}
          />
        ) : (
          <MetricTile key={column.name} label={name} value={writeFigure(figure, t, format)} testId={tileId} />
        );
      })}
    </MetricTiles>
  );
}

interface BarsProps {
  section: ReportSection;
  /** The figure that determines the length of the bars. The first column is their name. */
  by: FigureName;
  /**
   * If left out, all rows are drawn, because slice with an undefined end goes to the end of the
   * list.
   */
  most?: number;
}

function Bars({ section: { columns, rows }, by, most }: BarsProps) {
  const t = useText();
  const format = useFormats();
  // Gives the position that `by` has among the columns, which is also its position in each row. If
  // no such column exists the result is -1, and nothing is drawn.
  const place = columns.findIndex(({ name }) => name === by);
  if (place < 0) return null;
  return (
    <BarList
      label={t(columnTitle(columns[place]!))}
      bars={rows.slice(0, most).map(({ id, figures }) => {
        // A value that is not a number gets a bar of length 0, but its text is still written
        // beside it.
        const [name, figure] = [figures[0]!, figures[place]!];
        return {
          key: id,
          label: writeFigure(name, t, format),
          value: typeof figure.value === 'number' ? figure.value : 0,
          text: writeFigure(figure, t, format),
        };
      })}
    />
  );
}
