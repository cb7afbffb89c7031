/*
 * Describes the refund and the write-off on a single repair and hands them to `correctMoney`. The
 * server carries both out, together with the figures that the user decided on, and the result
 * names the numbers of what was booked. A refund gives money back and may leave the customer
 * owing, while a write-off lowers the balance without touching the drawer.
 */
import { isolate } from '#core/l10n/isolate.ts';
import type { Container } from '#core/providers/index.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import type { CaseBalance } from '../../data/case-balance.ts';
import { serverMoneyProvider } from '../../data/corrections/server-money.ts';
import { ownCreditProvider } from '../../data/own-credit.ts';
import { refundableProvider } from '../../data/refundable.ts';
import { AmountNow } from './amount-now.tsx';
import { correctMoney } from './correct-money.tsx';
import { recorded } from './recorded.ts';
import * as texts from './texts.ts';

/**
 * Loads its limits before the dialog opens. They stay as loaded for the field, the warning and the
 * decision, while the explanation follows the latest refundable sum.
 */
export async function refundOnCase(container: Container, repair: CaseBalance): Promise<boolean> {
  const { caseId, customerId, reference, isClosed, balance } = repair;
  const most = await container.load(refundableProvider(caseId));
  const ownCredit = await container.load(ownCreditProvider(caseId));
  // A price that is still being worked on changes nothing about the refund.
  const shown = { refundable: most, balance: isClosed ? balance : undefined };
  return correctMoney(container, {
    of: `refund ${caseId}`,
    title: { text: texts.refundOn, values: { reference: isolate(reference) } },
    explanation: <AmountNow text={texts.refundable} of={refundableProvider(caseId)} amount={(now) => now} />,
    amount: { label: texts.amountToRefund, most },
    warning(amount) {
      // Giving money back raises what is owed, and the repair's own credit covers part of it. With
      // a balance of 0 and a credit of 200, a refund of 500 leaves 300 owed. The warning is kept
      // for closed repairs, whose price is no longer worked on.
      const owed = balance + amount - ownCredit;
      return isClosed && owed > 0 ? { text: texts.owedAfterRefund, amounts: { amount: owed } } : undefined;
    },
    returnsMoney: true,
    confirm: texts.refund,
    run: async (entry, id) =>
      recorded(
        texts.refundRecorded,
        await decidedOn(container, shown, (seen) =>
          container.read(serverMoneyProvider).refund({ ...entry, customerId, caseId, seen }, id),
        ),
      ),
  });
}

/**
 * Writes off the balance or a part of it: the field starts with the whole balance and takes
 * nothing above it.
 */
export function writeOffCase(container: Container, repair: CaseBalance): Promise<boolean> {
  const { caseId, reference, balance } = repair;
  return correctMoney(container, {
    of: `write-off ${caseId}`,
    title: { text: texts.writeOffDebtOf, values: { reference: isolate(reference) } },
    explanation: texts.bookedAsLoss,
    amount: { label: texts.amountWrittenOff, most: balance },
    confirm: texts.writeOff,
    danger: true,
    // The balance goes along as `seen` beside the typed amount, because a part alone would not
    // tell which balance the user had in view.
    run: async ({ amount, reason }, id) =>
      recorded(
        texts.writeOffRecorded,
        await decidedOn(container, { balance }, (seen) =>
          container.read(serverMoneyProvider).writeOff(caseId, amount, reason, id, seen),
        ),
      ),
  });
}
