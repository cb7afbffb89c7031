import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { allFeminine } from '#core/l10n/messages.ts';
import { useWatch } from '#core/providers/react.tsx';
import { FiltersMenu } from '#core/ui/chips/filter-menu.tsx';
import { paymentSettingsProvider } from '../data/payment-settings.ts';

interface PaymentMethodFilterProps {
  label: string;
  /** The methods that occur in the list. The shop may no longer offer all of them. */
  listed: readonly PaymentMethod[];
  selected: ReadonlySet<PaymentMethod>;
  onChange: (selected: ReadonlySet<PaymentMethod>) => void;
  testId: string;
}

/** Filters a list by how something was paid. */
export function PaymentMethodFilter({ listed, ...menu }: PaymentMethodFilterProps) {
  const t = useText();
  const { methods } = useWatch(paymentSettingsProvider);
  const offered = paymentMethods.all.filter((one) => methods.includes(one) || listed.includes(one));
  return (
    <FiltersMenu
      {...menu}
      noneLabel={t(allFeminine)}
      options={offered.map((value) => ({ value, label: t(paymentMethods.labels[value]) }))}
    />
  );
}
