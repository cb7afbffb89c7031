import { isolate } from '#core/l10n/isolate.ts';
import { useFormats } from '#core/l10n/use-formats.ts';

interface FormattedProps {
  as: 'date' | 'dateTime' | 'quantity';
  value: number;
}

/**
 * A number or time in the format of `useFormats`, for columns, which cannot call that themselves.
 *
 *     { key: 'date', title: texts.date, value: ({ at }) => <Formatted as="date" value={at} /> }
 */
export function Formatted({ as, value }: FormattedProps) {
  return isolate(useFormats()[as](value));
}
