import { setting } from './tenant-settings.ts';

/** Whether the shop writes ٠١٢ to its Arabic customers. */
export const arabicDigitsSetting = setting('locale.digits', (digits) => digits === 'arabic_indic');
