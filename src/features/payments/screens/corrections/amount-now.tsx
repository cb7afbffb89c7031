import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';

interface AmountNowProps<T> {
  /** Names the `{amount}`. */
  text: Text;
  of: LiveProvider<T>;
  amount: (latest: T) => number;
}

/** A sum that follows what others book while the dialog is open, and an earlier try whose answer was lost. */
export function AmountNow<T>({ text, of, amount }: AmountNowProps<T>) {
  const t = useText();
  const format = useFormats();
  const { data } = useWatch(of);
  return data === undefined ? null : t(text, { amount: format.money(amount(data)) });
}
