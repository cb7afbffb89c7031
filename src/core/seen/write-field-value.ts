import type { ColumnKind } from '#core/db/column.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import type { Translate } from '#core/l10n/text.ts';
import type { useFormats } from '#core/l10n/use-formats.ts';
import type { codesOf } from './field-names.ts';

interface FieldValue {
  readonly kind: ColumnKind;
  /** The codes of the field, if it contains any. */
  readonly codes?: ReturnType<typeof codesOf>;
}

/** A field's value in readable form: an amount, a day, or the words for a code. */
export function writeFieldValue(
  t: Translate,
  format: ReturnType<typeof useFormats>,
  { kind, codes }: FieldValue,
  value: unknown,
): string {
  return inOwnDirection(written());

  function written(): string {
    if (value === null || value === undefined) return '—';
    if (kind === 'money') return format.money(Number(value));
    if (kind === 'integer') return format.quantity(Number(value));
    if (kind === 'timestamp') return format.dateTime(Number(value));
    if (kind === 'date') return format.day(String(value));
    const label = codes?.labels[String(value)];
    return label ? t(label) : String(value);
  }
}
