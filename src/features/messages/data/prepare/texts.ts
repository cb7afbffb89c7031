import { text } from '#core/l10n/text.ts';

/** Several devices as one phrase that fits into templates such as "your {device} is ready". */
export const devices = text(
  'lot de {count} appareils ({names})',
  'set of {count} devices ({names})',
  'طقم الأجهزة ({names})',
);

/** For a device without any description. */
export const someDevice = text('appareil', 'device', 'الجهاز');
