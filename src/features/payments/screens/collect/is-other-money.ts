import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import type { Container } from '#core/providers/index.ts';
import { confirm } from '#core/ui/modal/confirm.tsx';
import { amountInDoubt } from '../../data/corrections/lost-answer.ts';
import { collect } from '../../texts.ts';
import { maybeCollected, maybeRecorded } from './texts.ts';

/** Asks before money is taken for a repair that a payment for all debts of the customer may have brought in already. */
export async function isOtherMoney(container: Container, customerId: string): Promise<boolean> {
  const inDoubt = await amountInDoubt(container, customerId);
  if (inDoubt === undefined) return true;
  const t = container.read(screenTextProvider);
  const amount = formatMoney(inDoubt, container.read(languageProvider), container.read(shopCurrencyProvider));
  return confirm(container, {
    title: t(maybeCollected),
    message: t(maybeRecorded, { amount }),
    confirmLabel: t(collect),
  });
}
