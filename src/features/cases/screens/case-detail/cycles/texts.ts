/*
 * Texts for choosing a cycle and for the read-only banner, in French, English and Arabic. Callers
 * fill the placeholders by name, so `{number}` and `{date}` must be spelled alike in all three.
 */
import { text } from '#core/l10n/text.ts';

export const cycle = text('Cycle', 'Cycle', 'الدورة');
export const currentCycle = text(
  'Cycle {number} (actuel)',
  'Cycle {number} (current)',
  'الدورة {number} (الحالية)',
);
export const pastCycle = text(
  'Cycle {number} (clos le {date})',
  'Cycle {number} (closed {date})',
  'الدورة {number} (أُغلقت في {date})',
);
export const readOnly = text(
  'Cycle {number} : lecture seule. Les modifications se font sur le cycle actuel.',
  'Cycle {number}: read only. Changes are made on the current cycle.',
  'الدورة {number}: للقراءة فقط. تتم التعديلات على الدورة الحالية.',
);
