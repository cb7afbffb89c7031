/*
 * Asks for the shop's name, address, phone numbers and email. The stored answers become form
 * values, and the functions in `shop-details.ts` check them and convert them back for the server.
 * Phone numbers are a list of lines in the form, each with its own field and errors, while the
 * other answers are single fields.
 */
import { mdiPlus } from '@mdi/js';
import { wilayas } from '#core/codes/wilayas.ts';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { checkShop, shopData, typedShop } from '../data/shop-details.ts';
import * as texts from '../texts.ts';
import type { StepProps } from './setup-wizard.tsx';
import { StepPage } from './step-page.tsx';
import { useStep } from './use-step.ts';

/**
 * Limits only the adding of numbers: with two lines the button disappears. All lines that the form
 * holds are shown, even if there are more.
 */
const MOST_PHONES = 2;

export function ShopStep({ stored, onDone }: StepProps) {
  const t = useText();
  // `shop.phones` leads to the list as a whole, so an error about the list is not tied to a single
  // line. The first phone field shows it instead.
  const step = useStep(typedShop(stored), {
    step: 'shop',
    check: checkShop,
    data: shopData,
    fields: {
      'shop.name': 'name',
      'shop.address': 'address',
      'shop.wilaya': 'wilaya',
      'shop.city': 'city',
      'shop.phones': 'phones',
      'shop.email': 'email',
    },
    onDone,
  });
  const { form } = step;
  // Each line has its own key, which React uses to keep the input with its line.
  const phones = form.lines('phones');
  return (
    <StepPage {...step}>
      <TextField
        {...form.field('name')}
        label={t(texts.shopName)}
        autoComplete="organization"
        required
        testId="setup.shop.name"
      />
      <TextField {...form.field('address')} label={t(texts.address)} autoComplete="street-address" />
      <SelectField
        {...form.field('wilaya')}
        label={t(texts.wilaya)}
        options={Array.from(wilayas, ([code, name]) => ({ value: code, label: `${code} · ${t(name)}` }))}
        testId="setup.shop.wilaya"
      />
      <TextField {...form.field('city')} label={t(texts.commune)} autoComplete="address-level2" />
      {phones.map((phone, index) => {
        // The error is taken out of the field's properties, because it is combined with the other
        // possible errors before it is passed on.
        const { error, ...number } = phone.field('number');
        // One message is shown for each line: first the field's own error, then a refusal of this
        // line. The error of the whole list comes last and only at the first line, so with two
        // numbers it appears once and not twice.
        const refusal = phone.refusal() ?? (index === 0 ? form.error('phones') : undefined);
        return (
          <PhoneField
            key={phone.key}
            {...number}
            error={error ?? refusal}
            label={t(texts.shopPhone)}
            required={index === 0}
            testId={`setup.shop.phone.${index}`}
          />
        );
      })}
      {phones.length < MOST_PHONES && (
        <IntentButton
          label={t(texts.addNumber)}
          icon={mdiPlus}
          variant="transparent"
          onPress={() => form.addLine('phones', { number: '' })}
        />
      )}
      <TextField
        {...form.field('email')}
        label={t(texts.email)}
        type="email"
        dir="ltr"
        autoComplete="email"
        autoCapitalize="none"
      />
    </StepPage>
  );
}
