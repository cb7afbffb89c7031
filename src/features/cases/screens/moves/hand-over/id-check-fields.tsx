/*
 * Draws the two inputs of the ID check and ties them to the hand-over form, which holds their
 * values and errors.
 */
import { idCheckTypes } from '#core/codes/cases.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { useText } from '#core/l10n/language.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { HandOverFormFields } from './hand-over-fields.tsx';
import * as texts from './texts.ts';

/** Which document the customer showed, and its last four characters. The shop should not keep the whole number. */
export function IdCheckFields({ form, isRequired }: { form: HandOverFormFields; isRequired: boolean }) {
  // The last four characters become required as soon as a type is chosen, even if the check is
  // optional. With `isRequired` false and no type, both may stay empty; after a type is picked,
  // the second field is required, until the type is cleared again.
  const t = useText();
  return (
    <>
      <ChipField
        {...form.field('idType')}
        label={t(isRequired ? texts.idCheck : texts.optionalIdCheck)}
        options={codeOptions(t, idCheckTypes, 'handover-id')}
        clearable
        required={isRequired}
      />
      <TextField
        {...form.field('lastFour')}
        label={t(texts.lastFour)}
        required={isRequired || form.values.idType !== undefined}
        maxLength={4}
        write={toLatinDigits}
        dir="ltr"
        testId="handover-id-last4"
      />
    </>
  );
}
