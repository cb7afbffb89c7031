import { text } from '#core/l10n/text.ts';

/** Several devices at once, so its plural never varies. */
export const devices = text(
  '{count} appareils ({names})',
  '{count} devices ({names})',
  '{count} من الأجهزة ({names})',
);

/** A device of which nobody noted what it is. */
export const someDevice = text('appareil', 'device', 'الجهاز');
