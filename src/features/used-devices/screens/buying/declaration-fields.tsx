/*
 * Shows the declaration that the seller is about to sign, then collects the signature, the
 * confirmation and an optional note. The text is built anew from the form's current values on each
 * render, so a change to the name, document or price shows in it at once. Nothing is saved here:
 * the fields write to the form that the caller passes in.
 */
import { sellerIdTypes } from '#core/codes/used-devices.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { note } from '#core/l10n/words.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { SignatureField } from '#core/ui/signature/signature-field.tsx';
import { declaration } from '#documents/used-devices/slip-texts.ts';
import { maskedIdNumber } from '../../components/seller-summary.ts';
import { endOfIdNumber } from '../../data/stock/used-device.ts';
import { sellerStaysOut } from '../../texts.ts';
import * as texts from './texts.ts';
import type { TypedPurchase } from './typed-purchase.ts';

/** The declaration that the seller signs. */
export function DeclarationFields({ form }: { form: FormOf<TypedPurchase> }) {
  const t = useText();
  return (
    <Stack gap={4}>
      <Declaration purchase={form.values} />
      <SignatureField
        {...form.field('signature')}
        label={t(texts.signature)}
        padLabel={t(texts.signature)}
        clearLabel={t(texts.clearSignature)}
        required
        testId="used-device-signature"
      />
      <Checkbox
        {...form.box('isConfirmed')}
        label={t(texts.isOfAge)}
        required
        testId="used-device-declaration"
      />
      <TextField
        {...form.field('note')}
        label={t(note)}
        helper={t(sellerStaysOut)}
        lines={2}
        maxLength={textLimits.note}
        testId="used-device-note"
      />
      <Note>{t(texts.keptHere)}</Note>
    </Stack>
  );
}

/** The text of the declaration as it will be printed, with what has been typed so far. */
function Declaration({ purchase }: { purchase: TypedPurchase }) {
  const t = useText();
  const format = useFormats();
  // An amount that cannot be read counts as 0, and 0 is shown as '…' below, so an unfinished price
  // never appears as a real one.
  const price = numberIn(purchase.purchasePrice) ?? 0;
  // Gaps become '…' so that the sentence stays readable while the form is incomplete. Only the end
  // of the document number goes into it: '109 876 543' is cut to '6543' before masking. The number
  // is isolated because it can stand inside Arabic text, which runs the other way.
  const words = t(declaration, {
    name: purchase.sellerName.trim() || '…',
    document: t(sellerIdTypes.labels[purchase.sellerIdType]),
    number: isolate(maskedIdNumber(endOfIdNumber(purchase.sellerIdNumber) ?? '…')),
    price: price > 0 ? format.money(price) : '…',
  });
  // The quotation marks come from a text of their own, as they differ between the languages.
  return (
    <Note size="m" testId="used-device-declaration-text">
      {t(texts.quoted, { words })}
    </Note>
  );
}
