/*
 * Turns the sums of a split by payment method into one line of text. The hook binds the translator
 * and the money format, and the function it returns joins two facts: what is handed back by which
 * method, and what remains as credit.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { MoneyBack } from '../data/money-back.ts';

const givenBack = text('À rendre : {amounts}', 'To give back: {amounts}', 'للإرجاع: {amounts}');
const nothingLeaves = text('Aucun argent à rendre', 'No money to give back', 'لا يوجد مال للإرجاع');
const staysCredit = text(
  'reste en avoir client : {amount}',
  'stays as customer credit: {amount}',
  'يبقى رصيدًا للزبون: {amount}',
);

/** Tells how much a customer gets back by which way, and what stays as their credit: `t(back)`. */
export function useMoneyBackText(): (back: MoneyBack) => string {
  const t = useText();
  const format = useFormats();
  return (back) => {
    // Credit is left out because it has its own fact below: with 3000 in `cash` and 2000 in
    // `customer_credit`, only the 3000 is listed here.
    const amounts = paymentMethods.all
      .filter((method) => method !== 'customer_credit' && back[method] > 0)
      .map((method) => `${t(paymentMethods.labels[method])} ${inOwnDirection(format.money(back[method]))}`);
    const credit = back.customer_credit;
    return joinFacts([
      amounts.length > 0 ? t(givenBack, { amounts: joinFacts(amounts) }) : t(nothingLeaves),
      credit > 0 && t(staysCredit, { amount: format.money(credit) }),
    ]);
  };
}
