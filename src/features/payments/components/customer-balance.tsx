/*
 * Turns a customer's money into two or three labelled figures: the debt, the part of it owed
 * elsewhere if there is one, and the credit. The same `money` feeds all of them, so they become
 * known together.
 */
import { credit as creditLabel, owes } from '#core/l10n/customer-money.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { type CustomerMoney, owedBy } from '../data/case-balance.ts';

const owedElsewhere = text('Dont ailleurs', 'Of which elsewhere', 'منه في مكان آخر');

/** What a customer owes, and their credit with the shop; dashes until that is known. */
export function CustomerBalance({ money }: { money: CustomerMoney | undefined }) {
  const t = useText();
  // Stays undefined while `money` is, and the checks below compare with undefined rather than test
  // for truth. A debt of 0 is therefore shown as an amount in the neutral tone, not as unknown.
  const owed = money && owedBy(money);
  const credit = money?.credit;
  return (
    <Facts>
      <Fact label={t(owes)} large testId="customer-payments-debt">
        {owed !== undefined && <MoneyText amount={owed} tone={owed > 0 ? 'debt' : 'neutral'} />}
      </Fact>
      {money !== undefined && money.owedElsewhere > 0 && (
        <Fact label={t(owedElsewhere)} large testId="customer-payments-elsewhere">
          <MoneyText amount={money.owedElsewhere} />
        </Fact>
      )}
      <Fact label={t(creditLabel)} large testId="customer-payments-credit">
        {credit !== undefined && <MoneyText amount={credit} tone={credit > 0 ? 'credit' : 'neutral'} />}
      </Fact>
    </Facts>
  );
}
