/*
 * Collects the seller's name, phone and identity document, and writes them to the shared purchase
 * form. The document number is masked whenever its field is not focused, while the form keeps the
 * full number throughout. The parent says through a prop when somebody tried to go on without a
 * photo, and the error shown for it gives way to one from the form itself.
 */
import { useState } from 'react';
import { sellerIdTypes } from '#core/codes/used-devices.ts';
import { PhotosField } from '#core/files/pictures/photos-field.tsx';
import { useText } from '#core/l10n/language.ts';
import { phone } from '#core/l10n/words.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import * as texts from './texts.ts';
import type { TypedPurchase } from './typed-purchase.ts';

interface SellerFieldsProps {
  form: FormOf<TypedPurchase>;
  /** Somebody tried to continue without a photo of the document. */
  lacksPhoto: boolean;
}

/** The seller and their identity document. */
export function SellerFields({ form, lacksPhoto }: SellerFieldsProps) {
  const t = useText();
  const idPhotos = form.field('idPhotos');
  // The code list also holds 'other', which is not offered for a purchase. Its label still exists
  // for places that read the full list.
  const offered = codeOptions(t, sellerIdTypes).filter(({ value }) => value !== 'other');
  return (
    <Stack gap={4}>
      <Note>{t(texts.noCustomer)}</Note>
      <PersonNameField
        {...form.field('sellerName')}
        label={t(texts.fullName)}
        required
        testId="used-device-seller-name"
      />
      <PhoneField {...form.field('sellerPhone')} label={t(phone)} testId="used-device-seller-phone" />
      <ChipField
        {...form.field('sellerIdType')}
        label={t(texts.idType)}
        options={offered}
        onChange={(sellerIdType) => sellerIdType && form.change({ sellerIdType })}
        required
        testId="used-device-id-type"
      />
      <IdNumberField form={form} />
      <PhotosField
        {...idPhotos}
        error={idPhotos.error ?? (lacksPhoto ? t(texts.idPhotoMissing) : undefined)}
        label={t(texts.idPhoto)}
        most={1}
        required
        testId="used-device-id-photo"
      />
      <Note>{t(texts.askNoMore)}</Note>
    </Stack>
  );
}

/**
 * The number of the document. Unless somebody is typing it, only its end is visible, as others can see the screen.
 */
function IdNumberField({ form }: { form: FormOf<TypedPurchase> }) {
  const t = useText();
  // Follows the focus of the field, so the full number disappears again as soon as the user moves
  // on.
  const [isTyping, setTyping] = useState(false);
  const field = form.field('sellerIdNumber');
  // Masks a character when at least four more that are not spaces follow it. Spaces stay where
  // they are: '109 876 543' becomes '••• ••6 543'. A number of four characters or fewer stays
  // readable.
  const hidden = field.value.replace(/\S(?=(\s*\S){4})/g, '•');
  // The masked text must never be what is edited, or the bullets would end up in the form. Focus
  // therefore swaps in the real value before typing starts.
  return (
    <TextField
      {...field}
      value={isTyping ? field.value : hidden}
      onFocus={() => setTyping(true)}
      onBlur={() => setTyping(false)}
      label={t(texts.idNumber)}
      helper={t(texts.idNumberHint)}
      dir="ltr"
      autoCapitalize="none"
      spellCheck={false}
      required
      testId="used-device-id-number"
    />
  );
}
