/*
 * Shows the form that buys a used device, and leads from a kept draft to a saved purchase. The
 * outer component limits access, the next one waits for the draft, and the form itself joins the
 * draft with the check, the saving and what follows it. The same three groups of fields are handed
 * to the page twice, once as steps and once as sections side by side, and both work on one form
 * state. After saving, the slip is printed and the page of the new device takes the place of the
 * form.
 */
import { mdiCashMinus } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { type Draft, useDraft, useDraftForm } from '#core/ui/form/use-draft-form.ts';
import { Beside } from '#core/ui/layout/beside.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { BuybackOnly } from '../../components/buyback-only.tsx';
import { usedDevicePath } from '../../paths.ts';
import { device, seller, signature } from '../../texts.ts';
import { printAfterPurchase } from '../print-slip.tsx';
import { DeclarationFields } from './declaration-fields.tsx';
import { DeviceFields } from './device-fields.tsx';
import { savePurchase, UnreadablePhoto } from './save-purchase.ts';
import { SellerFields } from './seller-fields.tsx';
import * as texts from './texts.ts';
import { checkPurchase, emptyPurchase, purchaseDraftProvider, type TypedPurchase } from './typed-purchase.ts';

/** The form to buy a used device, on one page or, on a phone, step by step. */
export function UsedDeviceBuyScreen() {
  const t = useText();
  return (
    <BuybackOnly title={t(texts.title)} needsOneOf={['used_devices.manage']} name="used-device-buy">
      <Purchase />
    </BuybackOnly>
  );
}

// Announces the categories that PurchaseForm watches for its default.
UsedDeviceBuyScreen.reads = () => [deviceCategoriesProvider];

/**
 * Shows a skeleton until there is a draft. The draft's id is the key of the form, so a draft with
 * another id gets a new form instead of inheriting the state of the old one.
 */
function Purchase() {
  const t = useText();
  const draft = useDraft(purchaseDraftProvider, emptyPurchase);
  if (draft) return <PurchaseForm key={draft.form.id} draft={draft} />;
  return (
    <Page title={t(texts.title)} maxWidth={formWidths[2]} bare>
      <Skeleton variant="detail" count={3} padding={0} />
    </Page>
  );
}

function PurchaseForm({ draft }: { draft: Draft<TypedPurchase> }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const navigator = useNavigator();
  // On a new device, the shop's categories may arrive after the form has opened.
  const usual = useWatch(deviceCategoriesProvider).data?.[0]?.id ?? null;
  // The shop's first category fills in only where the draft has none, so a choice kept in the
  // draft wins. Without any categories the value stays null.
  const opened = {
    ...draft,
    form: { ...draft.form, deviceCategoryId: draft.form.deviceCategoryId ?? usual },
  };
  const form = useDraftForm(opened, {
    check: checkPurchase,
    // The result of savePurchase is the id that done receives below.
    save: (purchase) => savePurchase(container, purchase),
    // A photo that cannot be read becomes a problem of the photo field, where the user can replace
    // it. For other errors this gives undefined, so no field is blamed.
    refused: (error) =>
      error instanceof UnreadablePhoto ? { idPhotos: texts.idPhotoUnreadable } : undefined,
    failed: texts.notSaved,
    endsWithPage: true,
    // Printing is not awaited, so a slow printer does not hold up the change of page. Replacing
    // the page, rather than adding one, keeps the finished form out of the way back.
    done(id) {
      void printAfterPurchase(container, id);
      navigator.replace(usedDevicePath(id));
    },
  });
  // Remembers that the seller step was refused for want of a photo. It is combined with hasPhoto
  // below, so the hint goes as soon as a photo is added, even though this flag stays true until
  // the next attempt.
  const [lacksPhoto, setLacksPhoto] = useState(false);
  const hasPhoto = form.values.idPhotos.length > 0;

  /** The next step needs a photo of the document: it must be taken while the seller still has it at hand. */
  function isSellerKnown(): boolean {
    // Sets state, so this function belongs in an event and must not be called while rendering.
    setLacksPhoto(!hasPhoto);
    return hasPhoto;
  }

  // Without a usable number the price counts as 0, and the save button then shows '…' instead of
  // an amount.
  const price = numberIn(form.values.purchasePrice) ?? 0;
  const deviceFields = <DeviceFields form={form} />;
  const sellerFields = <SellerFields form={form} lacksPhoto={lacksPhoto && !hasPhoto} />;
  const declarationFields = <DeclarationFields form={form} />;
  return (
    <FormPage
      name="used-device-buy"
      title={t(texts.title)}
      form={form}
      columns={2}
      saveLabel={t(texts.buyAndPay, { price: price > 0 ? format.money(price) : '…' })}
      saveIcon={mdiCashMinus}
      testIds={{
        save: 'used-device-buy-save',
        cancel: 'used-device-buy-cancel',
        message: 'used-device-buy-error',
      }}
      steps={[
        { title: t(device), content: deviceFields },
        { title: t(seller), content: sellerFields, isDone: isSellerKnown },
        { title: t(signature), content: declarationFields },
      ]}
    >
      <Beside
        halves
        side={
          <>
            <Section title={t(seller)} testId="used-device-buy-section-seller">
              {sellerFields}
            </Section>
            <Section title={t(texts.declaration)} testId="used-device-buy-section-declaration">
              {declarationFields}
            </Section>
          </>
        }
      >
        <Section title={t(device)} testId="used-device-buy-section-device">
          {deviceFields}
        </Section>
      </Beside>
    </FormPage>
  );
}
