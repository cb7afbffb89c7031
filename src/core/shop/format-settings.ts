import { textOf } from '#core/data/json-values.ts';
import { setting } from './tenant-settings.ts';

/** Whether the shop uses ٠١٢ with its Arabic-speaking customers. */
export const arabicDigitsSetting = setting('locale.digits', (digits) => digits === 'arabic_indic');

/** A pattern such as `dd/mm/yyyy`. */
export const dateFormatSetting = setting('locale.date_format', textOf);
