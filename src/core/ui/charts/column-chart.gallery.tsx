/*
 * Draws the column chart twice from figures computed from the month index, so every render gives
 * the same picture. One list of twelve places feeds both samples: the first shows both series, the
 * second keeps six months and one series and multiplies its values by 1250.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Sample } from '../gallery/sample.tsx';
import { ColumnChart } from './column-chart.tsx';

const both = text('Utilisées et vendues', 'Used and sold', 'المستعملة والمبيعة');
const used = text('Utilisées', 'Used', 'مستعملة');
const sold = text('Vendues', 'Sold', 'مبيعة');

export function Charts() {
  const t = useText();
  const format = useFormats();
  const places = Array.from({ length: 12 }, (_, month) => {
    // Index 3 gives [9, 0], a place with one column of no height. Index 0 gives [0, 25], the
    // highest value; its half is no integer, so that chart gets no middle line.
    const values = [(month * 7) % 12, month % 5 === 3 ? 0 : 200 / (month + 8)].map(Math.floor);
    const label = String(month + 1).padStart(2, '0');
    return { key: label, label, values, words: `${label}/2026: ${values.join(', ')}` };
  });
  const series = [t(used), t(sold)];
  return (
    <>
      <Sample name="two series over a year" wide>
        <ColumnChart label={t(both)} series={series} places={places} write={format.quantity} />
      </Sample>
      <Sample name="one series, large numbers" wide>
        <ColumnChart
          label={t(used)}
          series={series.slice(0, 1)}
          places={places.slice(0, 6).map((place) => ({ ...place, values: [place.values[0]! * 1250] }))}
          write={format.quantity}
        />
      </Sample>
    </>
  );
}
