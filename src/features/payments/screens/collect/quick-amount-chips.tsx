/*
 * Turns the likely amounts for a balance into chips and hands a tapped one to the parent as a
 * plain number. No selection is stored here: a chip is selected while the value in the field is
 * exactly its amount, so typing another sum clears it.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { quickAmounts } from '../../data/collect/quick-amounts.ts';

interface QuickAmountChipsProps {
  balance: number;
  /**
   * Compared strictly with each amount, so an empty field selects no chip.
   */
  value: TypedNumber;
  onChange: (amount: number) => void;
}

/** Enters a likely amount with one tap. */
export function QuickAmountChips({ balance, value, onChange }: QuickAmountChipsProps) {
  const t = useText();
  const format = useFormats();
  return (
    <ChipGroup>
      {quickAmounts(balance).map(({ amount, label }) => (
        <Chip
          key={amount}
          label={label ? t(label) : format.money(amount)}
          selected={value === amount}
          onToggle={() => onChange(amount)}
          testId={`payment-quick-${amount}`}
        />
      ))}
    </ChipGroup>
  );
}
