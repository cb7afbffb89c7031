/*
 * Lays out a sale from top to bottom: its standing and who was involved, banners for what needs
 * attention, the lines, the totals and the payments. The data comes in as one `SaleDetail`; the
 * small components below each draw one part of it, and only the rows of payments react to a press.
 * Names that people typed are set apart in their direction, so that Arabic and Latin text can
 * share a sentence.
 */
import { mdiCashMultiple } from '@mdi/js';
import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { priceTierLetters } from '#core/codes/sales.ts';
import { broughtBackLater } from '#core/l10n/brought-back.ts';
import { inOwnDirection, isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { branchNamed, payments } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { UnsyncedMark } from '#core/ui/list/unsynced-mark.tsx';
import type { SaleLineSummary, SaleTender } from '#features/payments/data/index.ts';
import { openPayment, paymentMethodIcons } from '#features/payments/index.ts';
import type { SaleDetail } from '../../../data/history/sale-detail.ts';
import { margin, onCredit, saleNotSynced, total, walkIn } from '../../../texts.ts';
import { SaleBadge } from '../sale-marks.tsx';
import * as texts from './texts.ts';

interface SaleViewProps {
  sale: SaleDetail;
  /** This member could have voided the sale, but only on the day it was made. */
  isTooLate: boolean;
}

/** One sale with its lines, its payments and what was given back. */
export function SaleView({ sale, isTooLate }: SaleViewProps) {
  const t = useText();
  const format = useFormats();
  const { soldAt, customerName, soldByName, branchName, lines, tenders } = sale;
  // The banners are independent of each other, so a sale can show more than one. The section of
  // payments is left out when there are none, as for a sale wholly on credit.
  return (
    <Stack gap={4} testId="sale-detail">
      <Stack gap={1}>
        <Row>
          <SaleBadge sale={sale} size="m" testId="sale-detail-status" />
          {sale.localDirty && <UnsyncedMark words={saleNotSynced} />}
        </Row>
        <p>{joinFacts([format.dateTime(soldAt), customerName ?? t(walkIn)])}</p>
        {soldByName && <Note>{t(texts.soldBy, { name: inOwnDirection(soldByName) })}</Note>}
        {branchName && <Note>{t(branchNamed, { name: inOwnDirection(branchName) })}</Note>}
      </Stack>
      <Voided sale={sale} />
      {sale.lacksDevice && (
        <Banner tone="danger" message={t(texts.soldElsewhere)} testId="sale-lacks-device" />
      )}
      {isTooLate && (
        <Banner
          tone="neutral"
          message={`${t(texts.onlyToday)} ${t(broughtBackLater)}`}
          testId="sale-void-closed"
        />
      )}
      <Section title={t(texts.lines)}>
        {lines.map((line) => (
          <Line key={line.id} line={line} />
        ))}
      </Section>
      <Section>
        <SaleTotals sale={sale} />
      </Section>
      {tenders.length > 0 && (
        <Section title={t(payments)}>
          {tenders.map((tender) => (
            <Tender key={tender.id} tender={tender} />
          ))}
        </Section>
      )}
    </Stack>
  );
}

function Voided({ sale: { status, voidedAt, voidReason } }: { sale: SaleDetail }) {
  const t = useText();
  const format = useFormats();
  // The parent renders this for every sale, so the check for the status belongs here.
  if (status !== 'voided') return null;
  // The message has a place for both values, so null becomes an empty string in each. The time is
  // isolated as a formatted value, while the reason is free text and keeps its own direction.
  const values = {
    time: voidedAt === null ? '' : isolate(format.dateTime(voidedAt)),
    reason: inOwnDirection(voidReason ?? ''),
  };
  return <Banner isFact tone="danger" message={t(texts.voidedFor, values)} testId="sale-voided-banner" />;
}

function Line({ line: { name, qty, unitPrice, lineTotal, priceTier } }: { line: SaleLineSummary }) {
  const format = useFormats();
  // For 3 pieces at 500, this reads 3 × the formatted 500. The amount at the end of the row is the
  // stored `lineTotal`, not a product worked out here.
  const price = `${format.quantity(qty)} × ${format.money(unitPrice)}`;
  // The tier belongs to the line, not the sale, so lines of one sale can show different letters.
  // Retail passes `false` in place of a letter.
  return (
    <SectionRow
      label={<bdi>{name}</bdi>}
      detail={joinFacts([price, priceTier !== 'retail' && priceTierLetters[priceTier]])}
      end={<MoneyText amount={lineTotal} />}
    />
  );
}

function SaleTotals({ sale }: { sale: SaleDetail }) {
  const t = useText();
  // Undefined while there is no viewer, which hides the margin just as a missing permission does.
  const seesCosts = useWatch(viewerProvider)?.seesCosts;
  // A condition that fails leaves a falsy entry instead of a row. The discount is stored as a
  // positive amount and negated for display: 200 appears as -200. The margin also needs the status
  // `completed`, so a voided sale shows none.
  return (
    <Totals
      totals={[
        sale.discountAmount > 0 && { label: t(texts.discount), amount: -sale.discountAmount },
        { label: t(total), amount: sale.total, sum: true },
        seesCosts && sale.status === 'completed' && { label: t(margin), amount: sale.margin },
        sale.owed > 0 && { label: t(onCredit), amount: sale.owed, tone: 'debt' },
      ]}
    />
  );
}

function Tender({ tender: { id, number, amount, type, method } }: { tender: SaleTender }) {
  const t = useText();
  const container = useContainer();
  // A tender with a method is named by it, and its type moves to the detail after the number.
  // Without a method, the type is the label and is not repeated in the detail. An amount below
  // zero, such as -500, takes the debt tone.
  return (
    <SectionRow
      start={<Icon path={method ? paymentMethodIcons[method] : mdiCashMultiple} />}
      label={t(method ? paymentMethods.labels[method] : paymentTypes.labels[type])}
      detail={joinFacts([isolate(number), method && t(paymentTypes.labels[type])])}
      end={<MoneyText amount={amount} tone={amount < 0 ? 'debt' : 'neutral'} />}
      onPress={() => openPayment(container, id)}
    />
  );
}
