/*
 * Renders fixed samples of money amounts, a line of facts, metric tiles and labelled values, each
 * set inside a `Sample` with a caption. The texts are constants in French, English and Arabic,
 * shared between the samples, and `t` from `useText` picks the language when a component renders.
 * Figures, names and codes are plain literals, so the samples need no stored records.
 */
import { mdiAccountCashOutline, mdiCashRegister, mdiCellphoneCog } from '@mdi/js';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { Card } from '../layout/card.tsx';
import { FactLine } from './fact-line.tsx';
import { LabelValueRow } from './label-value-row.tsx';
import { MetricTile } from './metric-tile.tsx';
import { MetricTiles as Tiles } from './metric-tiles.tsx';
import { MoneyText, type MoneyTone } from './money-text.tsx';

const collected = text("Encaissé aujourd'hui", 'Collected today', 'المحصّل اليوم');
const owed = text('Dettes des clients', 'Owed by customers', 'ديون الزبائن');
const inProgress = text('Réparations en cours', 'Repairs in progress', 'إصلاحات جارية');
const overdue = text('dont 3 en retard', '3 of them overdue', 'منها 3 متأخرة');
const turnover = text("Chiffre d'affaires de l'année", 'Turnover of the year', 'رقم أعمال السنة');
const device = text('Appareil', 'Device', 'الجهاز');
const phone = text('Téléphone', 'Phone', 'الهاتف');
const problem = text('Panne signalée', 'Reported problem', 'العطل المبلّغ عنه');
/**
 * Long enough to wrap, so it serves both as a fact that breaks the line and as a long labelled
 * value.
 */
const crackedScreen = text(
  'Écran fissuré, le tactile ne répond plus en haut à gauche.',
  'Cracked screen, touch no longer answers at the top left.',
  'الشاشة مكسورة واللمس لا يستجيب في أعلى اليسار.',
);
const deposit = text('Acompte', 'Deposit', 'عربون');
const warranty = text('Garantie', 'Warranty', 'الضمان');
/**
 * `signed` is left out because its colour depends on the sign of the amount, so `Money` shows it
 * separately.
 */
const tones: MoneyTone[] = ['neutral', 'debt', 'credit', 'paid'];

/**
 * Amounts are in centimes, so 129_990 in EUR stands for 1,299.90 euros. With `signed`, 450_000
 * takes the debt colour and -450_000 the credit colour, while 0 is shown weaker, as it would be
 * with any tone.
 */
export function Money() {
  return (
    <Sample name="neutral, debt, credit, paid; signed balances">
      {tones.map((tone) => (
        <MoneyText key={tone} amount={1_250_000} tone={tone} />
      ))}
      {[450_000, 0, -450_000].map((amount) => (
        <MoneyText key={amount} amount={amount} tone="signed" />
      ))}
      <MoneyText amount={129_990} currency="EUR" />
    </Sample>
  );
}

/** In the width of a phone's card, where the line breaks. */
export function FactLines() {
  const t = useText();
  // `joinFacts` makes one string, which `FactLine` splits again at the dots between facts.
  return (
    <Sample name="a line of facts">
      <div style={{ width: 240 }}>
        <FactLine>{joinFacts(['MNT-002311', 'Amel Benali', t(crackedScreen), '0550 12 34 56'])}</FactLine>
      </div>
    </Sample>
  );
}

/**
 * Shares its name with the component it shows, which is therefore imported as `Tiles`. With four
 * tiles, room for three gives two columns rather than three tiles and one alone. The turnover is
 * by far the longest figure, the likeliest to be shrunk by `FittedLine`.
 */
export function MetricTiles() {
  const t = useText();
  return (
    <Sample name="tiles" wide>
      <Tiles label={t(turnover)} most={4}>
        <MetricTile label={t(collected)} amount={4_875_000} tone="paid" icon={mdiCashRegister} />
        <MetricTile label={t(owed)} amount={12_340_000} tone="debt" icon={mdiAccountCashOutline} />
        <MetricTile label={t(inProgress)} value="27" icon={mdiCellphoneCog} caption={t(overdue)} />
        <MetricTile label={t(turnover)} amount={123_456_789_000} />
      </Tiles>
    </Sample>
  );
}

export function LabelValueRows() {
  const t = useText();
  // One element is enough for both samples, since React mounts it separately in each place. The
  // last row has no value and shows the dash.
  const rows = (
    <Card>
      <LabelValueRow label={t(device)} value="Samsung Galaxy A52" />
      <LabelValueRow label={t(phone)} value={isolate('0550 12 34 56')} />
      <LabelValueRow label={t(problem)} value={t(crackedScreen)} />
      <LabelValueRow label={t(deposit)} value={<MoneyText amount={200_000} tone="paid" />} />
      <LabelValueRow label={t(warranty)} />
    </Card>
  );
  return (
    <>
      <Sample name="labelled values" wide>
        {rows}
      </Sample>
      <Sample name="in a narrow column">
        <div style={{ width: 280 }}>{rows}</div>
      </Sample>
    </>
  );
}
