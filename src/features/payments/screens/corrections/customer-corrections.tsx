/*
 * Describes the corrections on a customer's account, as opposed to those on one repair, and passes
 * them to `correctMoney`. They are carried out by the server. The sum that the user was shown goes
 * through `decidedOn`, which supplies the `seen` value that is sent along. If it resolves to
 * false, that result is passed on and no booking is reported.
 */
import { sumOf } from '#core/data/group-by.ts';
import { isolate } from '#core/l10n/isolate.ts';
import type { Container } from '#core/providers/index.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { type CustomerMoney, customerMoneyProvider } from '../../data/case-balance.ts';
import { serverMoneyProvider } from '../../data/corrections/server-money.ts';
import { debtsToWriteOff } from '../../data/write-off.ts';
import { AmountNow } from './amount-now.tsx';
import { correctMoney } from './correct-money.tsx';
import { recorded } from './recorded.ts';
import * as texts from './texts.ts';

/**
 * Gives back credit from the customer's account; `caseId: null` ties the refund to no repair. The
 * limit is the credit passed in, while the explanation follows the latest figure.
 */
export function refundCredit(
  container: Container,
  customerId: string,
  { credit }: CustomerMoney,
): Promise<boolean> {
  return correctMoney(container, {
    of: `refund-credit ${customerId}`,
    title: texts.refundCredit,
    explanation: (
      <AmountNow
        text={texts.creditAvailable}
        of={customerMoneyProvider(customerId)}
        amount={(now) => now.credit}
      />
    ),
    amount: { label: texts.amountToRefund, most: credit },
    returnsMoney: true,
    confirm: texts.refund,
    run: async (entry, id) =>
      recorded(
        texts.refundRecorded,
        await decidedOn(container, { credit }, (seen) =>
          container.read(serverMoneyProvider).refund({ ...entry, customerId, caseId: null, seen }, id),
        ),
      ),
  });
}

/** Writes off all debts of a customer, except for repairs that are still worked on. */
export function writeOffDebts(
  container: Container,
  customerId: string,
  money: CustomerMoney,
): Promise<boolean> {
  // The list is fixed before the dialog opens, and both the sum and the ids come from it. Debts of
  // 300 and 200 are explained as 500, and exactly those two ids are sent, even if another debt is
  // added meanwhile.
  const debts = debtsToWriteOff(money);
  const amount = sumOf(debts, ({ owed }) => owed);
  const listed = debts.map(({ id }) => id);
  return correctMoney(container, {
    of: `write-off-debts ${customerId}`,
    title: texts.writeOffDebts,
    explanation: {
      text: money.unpaidSales.length > 0 ? texts.debtsAndSalesBookedAsLoss : texts.debtsBookedAsLoss,
      amounts: { amount },
    },
    confirm: texts.writeOff,
    danger: true,
    // Only the reason is typed, since the debts are written off whole.
    async run({ reason }, id) {
      // The ids are added to `seen`, so the server gets the debts that were meant as well as their
      // sum.
      const booked = await decidedOn(container, { amount }, (seen) =>
        container.read(serverMoneyProvider).writeOffAll(customerId, reason, id, { ...seen, listed }),
      );
      return booked && texts.debtsWrittenOff;
    },
  });
}

/**
 * A counter sale with something left to pay. People read the `number`; the server is given the
 * `id`.
 */
interface OwedSale {
  readonly id: string;
  readonly number: string;
  readonly customerId: string;
  readonly owed: number;
}

/** Writes off what is still owed for one counter sale, for instance because it was put on the wrong customer's account. */
export function writeOffSale(
  container: Container,
  { id: saleId, number, customerId, owed: amount }: OwedSale,
): Promise<boolean> {
  return correctMoney(container, {
    of: `write-off-sale ${saleId}`,
    title: { text: texts.writeOffDebtOf, values: { reference: isolate(number) } },
    explanation: { text: texts.restBookedAsLoss, amounts: { amount } },
    confirm: texts.writeOff,
    danger: true,
    async run({ reason }, id) {
      // Makes the same server call as for all debts, with a list that holds this one sale. The
      // customer's other debts are therefore not named in it.
      const booked = await decidedOn(container, { amount }, (seen) =>
        container
          .read(serverMoneyProvider)
          .writeOffAll(customerId, reason, id, { ...seen, listed: [saleId] }),
      );
      return booked && texts.debtsWrittenOff;
    },
  });
}
