import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Currency } from '#core/money/currency.ts';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Section } from '#core/ui/layout/section.tsx';

const texts = {
  totals: text('Totaux', 'Totals', 'المجاميع'),
  subtotal: text('Sous-total', 'Subtotal', 'المجموع الفرعي'),
  discount: text('Remise', 'Discount', 'التخفيض'),
  tax: text('TVA {rate}', 'VAT {rate}', 'الرسم على القيمة المضافة {rate}'),
  withoutTax: text('Total HT', 'Total excl. tax', 'الإجمالي دون الضريبة'),
  rounding: text('Arrondi', 'Rounding', 'التقريب'),
  total: text('Total', 'Total', 'المجموع'),
  cost: text('Coût', 'Cost', 'التكلفة'),
  margin: text('Marge', 'Margin', 'الهامش'),
};

interface QuoteAmountsProps {
  currency: Currency;
  subtotal: number;
  discount: number;
  /** The tax by rate, which the editor shows. A stored quote only has the total. */
  taxes?: readonly { readonly rateBp: number; readonly tax: number }[];
  withoutTax?: number | undefined;
  rounding: number;
  total: number;
  /** The shop's cost and margin, for members who may see them. Null if a cost is not known. */
  inside?: { readonly costTotal: number | null; readonly margin: number | null } | undefined;
}

/** The amounts of a quote, from its subtotal to its total. */
export function QuoteAmounts(props: QuoteAmountsProps) {
  const { currency, subtotal, discount, taxes = [], withoutTax, rounding, total, inside } = props;
  const t = useText();
  const format = useFormats();
  // Dinars are shown without centimes. A rounding of a few centimes would read “0 DA”.
  const showsRounding = format.money(rounding, currency) !== format.money(0, currency);
  return (
    <Section title={t(texts.totals)} testId="quote-totals">
      <Totals
        currency={currency}
        totals={[
          { label: t(texts.subtotal), amount: subtotal },
          discount > 0 && { label: t(texts.discount), amount: -discount },
          ...taxes.map(({ rateBp, tax }) => ({
            label: t(texts.tax, { rate: format.percent(rateBp) }),
            amount: tax,
          })),
          withoutTax !== undefined && { label: t(texts.withoutTax), amount: withoutTax },
          showsRounding && { label: t(texts.rounding), amount: rounding },
          { label: t(texts.total), amount: total, sum: true, testId: 'quote-total' },
          inside && { label: t(texts.cost), amount: inside.costTotal },
          inside && { label: t(texts.margin), amount: inside.margin },
        ]}
      />
    </Section>
  );
}
