import { text } from '#core/l10n/text.ts';
import { isTouchDevice } from './touch-device.ts';

const withKeyboard = text(
  'Rechercher ou scanner (F2)…',
  'Search or scan (F2)…',
  'ابحث أو امسح الباركود (F2)…',
);
const withoutKeyboard = text('Rechercher ou scanner…', 'Search or scan…', 'ابحث أو امسح الباركود…');

/** What stands in the field that finds anything: `label={t(searchOrScan())}`. */
export const searchOrScan = () => (isTouchDevice() ? withoutKeyboard : withKeyboard);
