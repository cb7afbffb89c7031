import { withoutMarks } from '#core/l10n/isolate.ts';
import { useLanguage } from '#core/l10n/language.ts';
import { rem } from '../layout/text-size.ts';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import { VisuallyHidden } from '../visually-hidden.tsx';
import styles from './column-chart.module.css';
import { Legend } from './legend.tsx';

/** A position on the time axis, such as a month or a day. */
interface ChartPlace {
  readonly key: string;
  /** The short label below the columns. */
  readonly label: string;
  /** One value for each series. */
  readonly values: readonly number[];
  /** The values in words, for the tooltip and for screen readers. */
  readonly words: string;
  readonly testId?: string;
}

interface ColumnChartProps {
  /** Describes the chart for people who cannot see it. */
  label: string;
  /** The meaning of the colours. At most two, as more would be hard to tell apart. */
  series: readonly string[];
  /** In reading order. */
  places: readonly ChartPlace[];
  /** Formats the values of the scale: `format.quantity`. */
  write: (value: number) => string;
  testId?: string;
}

const colors = ['var(--chart-first)', 'var(--chart-second)'];

const HEIGHT = 140;
const ABOVE = 8;
const BELOW = 24;
const GAP = 2;
const WIDEST = 16;

/**
 * Columns for amounts over time. In Arabic it runs from right to left.
 *
 *     <ColumnChart
 *       label={t(usedAndSold)}
 *       series={[t(used), t(sold)]}
 *       places={months.map(({ month, used, sold }) => ({ key: month, label: month.slice(5), values: [used, sold], words: … }))}
 *       write={format.quantity}
 *     />
 */
export function ColumnChart({ label, series, places, write, testId }: ColumnChartProps) {
  const isMirrored = useLanguage() === 'ar';
  const [measure, width] = useMeasuredWidth();
  const highest = Math.max(1, ...places.flatMap(({ values }) => values));
  const lines = [highest, highest / 2, 0].filter(Number.isInteger);
  const gutter = 12 + 7 * Math.max(...lines.map((value) => withoutMarks(write(value)).length));
  const room = Math.max(0, width - gutter) / places.length;
  const column = Math.min(WIDEST, (room * 0.8 - GAP * (series.length - 1)) / series.length);
  const group = series.length * column + GAP * (series.length - 1);

  const heightOf = (value: number) => (value <= 0 ? 0 : Math.max(2, (value / highest) * HEIGHT));
  const lineOf = (value: number) => ABOVE + HEIGHT - (value / highest) * HEIGHT;
  /** Turns a distance from the side where reading starts into one from the left. */
  const left = (start: number, size = 0) => (isMirrored ? width - start - size : start);

  return (
    <figure className={styles.chart} aria-label={label} data-testid={testId}>
      <figcaption>
        <Legend entries={series.map((name, index) => ({ name, color: colors[index]! }))} />
      </figcaption>
      <div ref={measure} className={styles.frame}>
        <svg
          viewBox={`0 0 ${width} ${ABOVE + HEIGHT + BELOW}`}
          width={rem(width)}
          height={rem(ABOVE + HEIGHT + BELOW)}
          fontSize={12}
          className={styles.picture}
          aria-hidden="true"
        >
          {lines.map((value) => (
            <g key={value} className={styles.line}>
              <line x1={left(gutter)} x2={left(width)} y1={lineOf(value)} y2={lineOf(value)} />
              <text
                x={left(gutter - 8)}
                y={lineOf(value)}
                dy="0.35em"
                textAnchor={isMirrored ? 'start' : 'end'}
              >
                {write(value)}
              </text>
            </g>
          ))}
          {places.map(({ key, label: name, values, words, testId: placeTestId }, index) => {
            const start = gutter + index * room;
            const first = start + (room - group) / 2;
            return (
              <g key={key} className={styles.place} data-tooltip={words} data-testid={placeTestId}>
                <rect
                  className={styles.ground}
                  x={left(start, room)}
                  width={room}
                  height={ABOVE + HEIGHT + BELOW}
                />
                {values.map((value, place) => (
                  <rect
                    // biome-ignore lint/suspicious/noArrayIndexKey: a value is known by its place
                    key={place}
                    fill={colors[place]}
                    x={left(first + place * (column + GAP), column)}
                    y={ABOVE + HEIGHT - heightOf(value)}
                    width={Math.max(0, column)}
                    height={heightOf(value)}
                    rx={Math.min(2, column / 4)}
                  />
                ))}
                <text x={left(start + room / 2)} y={ABOVE + HEIGHT + 17} textAnchor="middle">
                  {name}
                </text>
              </g>
            );
          })}
        </svg>
        <VisuallyHidden>{places.map(({ words }) => words).join('. ')}</VisuallyHidden>
      </div>
    </figure>
  );
}
