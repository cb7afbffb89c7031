import { textOf } from '#core/data/json-values.ts';
import { setting } from './tenant-settings.ts';

/** Whether the shop writes ٠١٢ to its Arabic customers. */
export const arabicDigitsSetting = setting('locale.digits', (digits) => digits === 'arabic_indic');

/** As in `dd/mm/yyyy`. */
export const dateFormatSetting = setting('locale.date_format', textOf);
