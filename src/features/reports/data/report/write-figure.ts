/*
 * Writes one figure of a report as text in the reader's language. The kind of the figure selects
 * the format, and null is settled first, so the cases of the switch can rely on a value.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { paymentMethods } from '#core/codes/payments.ts';
import type { Formats } from '#core/l10n/formats.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { no, yes } from '#core/l10n/messages.ts';
import { type Text, type Translate, text } from '#core/l10n/text.ts';
import type { Figure } from './sections.ts';

const hours = text('{count} h', '{count} h', '{count} سا');
const unassigned = text('Non assigné', 'Unassigned', 'غير مُسند');
const noCategory = text('Sans catégorie', 'No category', 'دون فئة');

/** Formats a figure for reading. Unknown figures become a dash. */
export function writeFigure(figure: Figure, t: Translate, format: Formats): string {
  // Technician and category come before the check for null, because there null has a meaning of
  // its own: nobody is assigned, or there is no category. After that check they would become a
  // dash.
  if (figure.kind === 'technician') return figure.value ?? t(unassigned);
  if (figure.kind === 'category') return t(figure.value ?? noCategory);
  if (figure.value === null) return '—';
  // A text may be typed by a member, and is then shown as it is, or come in three languages.
  const words = (value: string | Text) => (typeof value === 'string' ? value : t(value));
  switch (figure.kind) {
    case 'text':
      return words(figure.value);
    case 'reference':
      return isolate(figure.value);
    case 'phone':
      return format.phone(figure.value);
    case 'list':
      return figure.value.map(words).join(', ');
    case 'money':
      return format.money(figure.value);
    case 'count':
    case 'quantity':
      return format.quantity(figure.value);
    case 'decimal':
      return format.quantity(figure.value, { decimals: 2 });
    case 'percent':
      return format.percent(figure.value);
    case 'hours':
      return t(hours, { count: format.quantity(figure.value) });
    case 'date':
      return format.date(figure.value);
    case 'day':
      return format.day(figure.value);
    case 'month':
      // Turns 2026-03-01 into 03/2026.
      return isolate(`${figure.value.slice(5, 7)}/${figure.value.slice(0, 4)}`);
    case 'method':
      return t(paymentMethods.labels[figure.value]);
    case 'status':
      return t(caseStatuses.labels[figure.value]);
    case 'yesNo':
      return t(figure.value ? yes : no);
    // False gives an empty text, unlike `yesNo`, which writes "no", and unlike null, which has
    // already become a dash.
    case 'mark':
      return figure.value ? t(yes) : '';
  }
}
