/*
 * Shows sections, rows, totals and notes with fixed sample data. The gallery finds the file by the
 * end of its name and renders each export as a component without props, so the texts and helpers
 * stay unexported. Each component translates the shared texts when it renders and wraps its
 * examples in a named `Sample`. Nothing is loaded or computed here: the amounts are literals that
 * have to agree with each other.
 */
import { mdiCash, mdiPlus } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { StatusBadge } from '../feedback/status-badge.tsx';
import { Fact, Facts } from '../figures/facts.tsx';
import { LabelValueRow } from '../figures/label-value-row.tsx';
import { MoneyText } from '../figures/money-text.tsx';
import { Totals } from '../figures/totals.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Icon } from '../icon.tsx';
import { Note } from './note.tsx';
import { Section } from './section.tsx';
import { SectionRow } from './section-row.tsx';
import { Row, Stack } from './stack.tsx';

/**
 * Used as the title of two sections, one with rows and one without, and as the label of the
 * outlined button in the stack.
 */
const payments = text('Paiements', 'Payments', 'المدفوعات');
const collect = text('Encaisser', 'Take a payment', 'تحصيل');
/**
 * Given as `empty` to the section that has no children, next to the same title and action as the
 * filled one.
 */
const noPayments = text("Aucun paiement pour l'instant.", 'No payments yet.', 'لا توجد مدفوعات بعد.');
const cash = text('Espèces', 'Cash', 'نقدًا');
const byCard = text('Carte CIB', 'CIB card', 'بطاقة CIB');
/**
 * The three facts are typed in, not calculated: 1,450,000 billed less 500,000 paid leaves 950,000.
 * The two rows below them, 300,000 and 200,000, make up what was paid. Change one of these and the
 * others must follow.
 */
const billed = text('Facturé', 'Billed', 'المفوتر');
const paid = text('Payé', 'Paid', 'مدفوع');
const balance = text('Reste', 'Balance', 'الباقي');
const quote = text('Devis', 'Quote', 'عرض السعر');
const validUntil = text("Valable jusqu'au", 'Valid until', 'صالح حتى');
const madeBy = text('Établi par', 'Made by', 'أعدّه');
/**
 * Much longer than the label of the row after it, which shows how a row copes with a long text
 * beside its amount.
 */
const screen = text(
  "Écran AMOLED d'origine avec châssis, pose comprise",
  'Original AMOLED screen with frame, fitted',
  'شاشة AMOLED أصلية مع الإطار والتركيب',
);
const battery = text('Batterie', 'Battery', 'بطارية');
/**
 * The totals follow from the two rows above them: 1,250,000 and 350,000 give 1,600,000, and less
 * 150,000 that is 1,450,000. The discount is passed as a negative amount, and the last line alone
 * has `sum`.
 */
const subtotal = text('Sous-total', 'Subtotal', 'المجموع الفرعي');
const discount = text('Remise', 'Discount', 'تخفيض');
const total = text('Total', 'Total', 'المجموع');
/**
 * Title of the section that contains other sections. Each device name is also the React key of its
 * card, so the names must differ. The number beside it counts from one: index 0 gives
 * MNT-002311-1.
 */
const devices = text('Appareils', 'Devices', 'الأجهزة');
const problem = text('Panne signalée', 'Reported problem', 'العطل المبلّغ عنه');
const cracked = text(
  'Écran fissuré, le tactile ne répond plus en haut à gauche.',
  'Cracked screen, touch no longer answers at the top left.',
  'الشاشة مكسورة واللمس لا يستجيب في أعلى اليسار.',
);
const accepted = text('Accepté', 'Accepted', 'مقبول');
/**
 * Appears below the totals and twice in the stack, there once in each size of `Note`, so that the
 * two can be compared.
 */
const kept = text(
  'Les prix restent valables 15 jours.',
  'Prices hold for 15 days.',
  'الأسعار صالحة لمدة 15 يومًا.',
);
const lost = text(
  'Cette action est définitive.',
  'This cannot be undone.',
  'لا يمكن التراجع عن هذا الإجراء.',
);
/**
 * Does nothing when pressed, but has to be passed: `SectionRow` becomes a button with a chevron
 * only if it has an `onPress`. The payment rows have it, while the rows of the quote go without
 * and stay plain.
 */
const nothing = () => {};

/** A typical record: a title, its actions, the facts, and a row for each item. */
export function Sections() {
  const t = useText();
  // One object for three sections: the payments, the empty one and the devices.
  const action = { label: t(collect), icon: mdiPlus, onPress: nothing };
  return (
    <>
      <Sample name="with an action, facts and rows" wide>
        <Section
          title={t(payments)}
          action={action}
          facts={
            <Facts>
              <Fact label={t(billed)} large>
                <MoneyText amount={1_450_000} />
              </Fact>
              <Fact label={t(paid)} large>
                <MoneyText amount={500_000} />
              </Fact>
              <Fact label={t(balance)} large>
                <MoneyText amount={950_000} tone="signed" />
              </Fact>
            </Facts>
          }
        >
          <SectionRow
            start={<Icon path={mdiCash} />}
            label={t(cash)}
            detail="30/12/2026 10:15"
            end={<MoneyText amount={300_000} />}
            onPress={nothing}
          />
          <SectionRow
            start={<Icon path={mdiCash} />}
            label={t(byCard)}
            detail="28/12/2026 17:40"
            end={<MoneyText amount={200_000} />}
            onPress={nothing}
          />
        </Section>
      </Sample>
      <Sample name="with nothing in it" wide>
        <Section title={t(payments)} action={action} empty={t(noPayments)} />
      </Sample>
      <Sample name="with totals" wide>
        <Section
          title={t(quote)}
          end={<StatusBadge tone="accepted" label={t(accepted)} />}
          facts={
            <Facts>
              <Fact label={t(validUntil)}>14/01/2027</Fact>
              <Fact label={t(madeBy)}>Karim Haddad</Fact>
            </Facts>
          }
        >
          <Stack>
            <div>
              <SectionRow label={t(screen)} end={<MoneyText amount={1_250_000} />} />
              <SectionRow label={t(battery)} end={<MoneyText amount={350_000} />} />
            </div>
            <Totals
              totals={[
                { label: t(subtotal), amount: 1_600_000 },
                { label: t(discount), amount: -150_000 },
                { label: t(total), amount: 1_450_000, sum: true },
              ]}
            />
            <Note>{t(kept)}</Note>
          </Stack>
        </Section>
      </Sample>
      <Sample name="of cards" wide>
        <Section title={t(devices)} action={action} open>
          {['Samsung Galaxy A52', 'Lenovo IdeaPad 3'].map((name, index) => (
            <Section key={name} title={name} end={<Note>{isolate(`MNT-002311-${index + 1}`)}</Note>}>
              <LabelValueRow label={t(problem)} value={t(cracked)} />
            </Section>
          ))}
        </Section>
      </Sample>
    </>
  );
}

/**
 * Shows a stack with a row of two buttons and then notes from the least to the most prominent:
 * small, in the size of the text, and with the danger tone.
 */
export function StacksAndNotes() {
  const t = useText();
  return (
    <Sample name="a stack, a row, notes" wide>
      <Stack>
        <Row>
          <IntentButton label={t(collect)} onPress={nothing} />
          <IntentButton label={t(payments)} variant="outline" onPress={nothing} />
        </Row>
        <Note>{t(kept)}</Note>
        <Note size="m">{t(kept)}</Note>
        <Note tone="danger" size="m">
          {t(lost)}
        </Note>
      </Stack>
    </Sample>
  );
}
