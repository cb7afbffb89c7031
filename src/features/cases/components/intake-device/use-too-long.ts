import { useText } from '#core/l10n/language.ts';
import { type DeviceError, longestTexts } from '../../data/intake/validate-intake.ts';
import { tooManyCharacters } from './texts.ts';

/** Says under a field of a device that its text is too long: `error={tooLong('brand')}`. */
export function useTooLong(errors: ReadonlySet<DeviceError>) {
  const t = useText();
  return (field: keyof typeof longestTexts) =>
    errors.has(field) ? t(tooManyCharacters, { count: longestTexts[field] }) : undefined;
}
