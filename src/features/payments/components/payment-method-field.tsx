/*
 * Lets the user pick one payment method from a row of chips. The component keeps no state: the
 * caller passes the methods and the chosen `value`, and a press reports back through `onChange`.
 * An empty list of methods gives a warning in place of the chips.
 */
import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { method as methodLabel } from '../texts.ts';
import { paymentMethodIcons } from './payment-icons.ts';

const noMethodEnabled = text(
  'Aucun mode de paiement activé. Activez-en un depuis le site web, dans Paramètres › Paiements.',
  'No payment method enabled. Enable one on the website, in Settings › Payments.',
  'لا توجد طريقة دفع مفعّلة. فعّل واحدة من الموقع، في الإعدادات › المدفوعات.',
);

interface PaymentMethodFieldProps {
  /** “Method” if left out. */
  label?: string;
  /**
   * Chips appear in this order. Each method serves as a React key, so it may occur only once.
   */
  methods: readonly PaymentMethod[];
  /**
   * Undefined selects no chip. Neither does a method that is absent from `methods`, though the
   * caller still holds it as the value.
   */
  value: PaymentMethod | undefined;
  /**
   * Also called when the selected chip is pressed, with the same method again, so a choice can be
   * changed here but not cleared.
   */
  onChange: (method: PaymentMethod) => void;
  error?: string | undefined;
  /** Another label for a method, such as one with the customer's credit in it. */
  labelOf?: (method: PaymentMethod) => string | undefined;
}

/**
 * A chip for each payment method.
 *
 *     <PaymentMethodField {...form.field('method')} methods={settings.methods} />
 */
export function PaymentMethodField({
  label,
  methods,
  value,
  onChange,
  error,
  labelOf,
}: PaymentMethodFieldProps) {
  const t = useText();
  // `error || undefined` turns an empty string into no error. A label from `labelOf` replaces the
  // usual one only for methods where it returns something; for undefined the standard label stays.
  return (
    <FieldGroup label={label ?? t(methodLabel)} required error={error || undefined} testId="payment-method">
      {methods.length === 0 && (
        <Note tone="danger" size="m">
          {t(noMethodEnabled)}
        </Note>
      )}
      {methods.map((method) => (
        <Chip
          key={method}
          label={labelOf?.(method) ?? t(paymentMethods.labels[method])}
          icon={paymentMethodIcons[method]}
          selected={method === value}
          onToggle={() => onChange(method)}
          testId={`payment-method-${method}`}
        />
      ))}
    </FieldGroup>
  );
}
