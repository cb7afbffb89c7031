import { text } from '#core/l10n/text.ts';

/** Several devices at once, as one thing: the shop's templates say "your {device} is ready". */
export const devices = text(
  'lot de {count} appareils ({names})',
  'set of {count} devices ({names})',
  'طقم الأجهزة ({names})',
);

/** A device of which nobody noted what it is. */
export const someDevice = text('appareil', 'device', 'الجهاز');
