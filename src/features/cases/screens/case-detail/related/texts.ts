/*
 * Holds the titles of the two history lists, and what they say when they are empty or cannot be
 * loaded.
 */
import { text } from '#core/l10n/text.ts';

export const notLoaded = text(
  "Impossible de charger l'historique.",
  'The history could not be loaded.',
  'تعذّر تحميل السجل.',
);
export const thisDevice = text('Cet appareil', 'This device', 'هذا الجهاز');
/**
 * For devices that have a serial which no other repair shares; the next text is for a repair whose
 * devices have none to search by.
 */
export const noOtherOfDevice = text(
  'Aucune autre réparation avec ce numéro de série / IMEI.',
  'No other repair with this serial / IMEI.',
  'لا يوجد إصلاح آخر بهذا الرقم التسلسلي / IMEI.',
);
export const noSerial = text(
  'Aucun numéro de série / IMEI sur les appareils de cette réparation.',
  'No serial / IMEI on the devices of this repair.',
  'لا يوجد رقم تسلسلي / IMEI على أجهزة هذا الإصلاح.',
);
export const thisCustomer = text('Ce client', 'This customer', 'هذا الزبون');
export const noOtherOfCustomer = text(
  'Aucune autre réparation pour ce client.',
  'No other repair for this customer.',
  'لا يوجد إصلاح آخر لهذا الزبون.',
);
