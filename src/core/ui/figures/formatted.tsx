import { isolate } from '#core/l10n/isolate.ts';
import { useFormats } from '#core/l10n/use-formats.ts';

interface FormattedProps {
  as: 'date' | 'dateTime' | 'quantity';
  value: number;
}

/**
 * A number or an instant as `useFormats` writes it, for columns, which are data and cannot call it.
 *
 *     { key: 'date', title: texts.date, value: ({ at }) => <Formatted as="date" value={at} /> }
 */
export function Formatted({ as, value }: FormattedProps) {
  return isolate(useFormats()[as](value));
}
