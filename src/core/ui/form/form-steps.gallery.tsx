/*
 * Shows a purchase form in three steps, backed by a draft, as a working sample. The draft comes
 * from a store that keeps it in memory, and the form is only mounted once there is one. All steps
 * edit the same form object, so moving between them loses nothing, and one check covers the whole
 * purchase. Saving is simulated with a timer, after which the draft begins anew.
 */
import { newId } from '#core/data/new-id.ts';
import type { TakenPhoto } from '#core/files/images/taken-photo.ts';
import { PhotosField } from '#core/files/pictures/photos-field.tsx';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { service } from '#core/providers/index.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { Skeleton } from '../feedback/skeleton.tsx';
import { AmountField } from '../fields/amount-field.tsx';
import { Checkbox } from '../fields/checkbox.tsx';
import { TextField } from '../fields/text-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Screen } from '../gallery/screen.tsx';
import { Stack } from '../layout/stack.tsx';
import type { Signature } from '../signature/signature.ts';
import { SignatureField } from '../signature/signature-field.tsx';
import { missing, wrongAmount } from './checks.ts';
import { FormPage } from './form-page.tsx';
import type { Problems } from './form-problems.ts';
import { type Draft, useDraft, useDraftForm } from './use-draft-form.ts';
import type { FormOf } from './use-form.ts';

const texts = {
  title: text('Acheter un appareil', 'Buy a device', 'شراء جهاز'),
  device: text('Appareil', 'Device', 'الجهاز'),
  model: text('Modèle', 'Model', 'الطراز'),
  price: text("Prix d'achat", 'Purchase price', 'سعر الشراء'),
  seller: text('Vendeur', 'Seller', 'البائع'),
  name: text('Nom complet', 'Full name', 'الاسم الكامل'),
  idPhoto: text('Photo de la pièce', 'ID photo', 'صورة الوثيقة'),
  noPhoto: text('Prenez la pièce en photo.', 'Take a photo of the ID.', 'التقط صورة للوثيقة.'),
  declaration: text('Déclaration', 'Declaration', 'التصريح'),
  signature: text('Signature du vendeur', "Seller's signature", 'توقيع البائع'),
  notSigned: text('Le vendeur doit signer.', 'The seller has to sign.', 'يجب أن يوقّع البائع.'),
  isOfAge: text('Le vendeur est majeur', 'The seller is of age', 'البائع بالغ'),
};

interface Purchase {
  /** The id under which it will be stored. However often it is saved, it remains one purchase. */
  readonly id: string;
  readonly model: string;
  /**
   * `undefined` while nothing has been entered, so that an empty field differs from a price of 0.
   */
  readonly price: TypedNumber;
  readonly seller: string;
  /**
   * A list because the field works with lists, although it is limited to one photo here.
   */
  readonly idPhotos: readonly TakenPhoto[];
  readonly signature: Signature;
  readonly isOfAge: boolean;
}

/**
 * A function rather than a constant, so that each new purchase gets an id of its own.
 */
const emptyPurchase = (): Purchase => ({
  id: newId(),
  model: '',
  price: undefined,
  seller: '',
  idPhotos: [],
  signature: [],
  isOfAge: false,
});

/**
 * Runs over all steps at once, so a save attempt in the last step also finds what is missing in
 * the first. The amount is only judged when `missing` has no objection, which leaves one message
 * per field. For photos and signature, an empty list is the problem, and it is reported at the
 * field as a whole.
 */
function checkPurchase(purchase: Purchase): Problems<Purchase> {
  return {
    model: missing(purchase.model),
    price: missing(purchase.price) ?? wrongAmount(purchase.price),
    seller: missing(purchase.seller),
    idPhotos: purchase.idPhotos.length === 0 ? texts.noPhoto : undefined,
    signature: purchase.signature.length === 0 ? texts.notSigned : undefined,
    isOfAge: missing(purchase.isOfAge),
  };
}

/** Real features use a `memberDraftStore` here. */
const purchaseDraftProvider = service('purchaseDraft', (): DraftStore<Purchase> => {
  // With its single key there is at most one draft: saving replaces the previous one, and loading
  // gives `undefined` after a removal.
  const kept = new Map<'purchase', Purchase>();
  return {
    load: async () => kept.get('purchase'),
    prepare() {},
    save: async (purchase) => void kept.set('purchase', purchase),
    remove: async () => void kept.delete('purchase'),
  };
});

/** A form with steps, which survives a reload and the lock. Copy this one. */
function BuyDevice() {
  const draft = useDraft(purchaseDraftProvider, emptyPurchase);
  // The key ties the form's state to one purchase. When the draft's form gets another id, React
  // mounts a new `PurchaseForm` instead of carrying the old state over.
  return draft ? <PurchaseForm key={draft.form.id} draft={draft} /> : <Skeleton variant="detail" count={1} />;
}

function PurchaseForm({ draft }: { draft: Draft<Purchase> }) {
  const t = useText();
  const form = useDraftForm(draft, {
    check: checkPurchase,
    // `setTimeout` hands its third argument to `resolve`, so after 600 ms the promise yields the
    // attempt's id. That is not `false`, so it counts as saved and `done` follows.
    save: (_purchase, { id }) => new Promise((resolve) => setTimeout(resolve, 600, id)),
    done: draft.beginAnew,
  });
  // Without children, a wide page shows all steps in order. The name begins the test ids that
  // `FormPage` makes itself, such as `purchase-next` and `purchase-back`.
  return (
    <FormPage
      title={t(texts.title)}
      form={form}
      name="purchase"
      testIds={{ save: 'purchase-save', cancel: 'purchase-cancel' }}
      steps={[
        { title: t(texts.device), content: <DeviceFields form={form} /> },
        { title: t(texts.seller), content: <SellerFields form={form} /> },
        { title: t(texts.declaration), content: <DeclarationFields form={form} /> },
      ]}
    />
  );
}

function DeviceFields({ form }: { form: FormOf<Purchase> }) {
  const t = useText();
  return (
    <Stack gap={4}>
      <TextField {...form.field('model')} label={t(texts.model)} required testId="model" />
      <AmountField {...form.field('price')} label={t(texts.price)} required testId="price" />
    </Stack>
  );
}

function SellerFields({ form }: { form: FormOf<Purchase> }) {
  const t = useText();
  return (
    <Stack gap={4}>
      <TextField {...form.field('seller')} label={t(texts.name)} required testId="seller" />
      <PhotosField {...form.field('idPhotos')} label={t(texts.idPhoto)} most={1} required testId="id-photo" />
    </Stack>
  );
}

function DeclarationFields({ form }: { form: FormOf<Purchase> }) {
  const t = useText();
  // The signature is spread from `form.field`, which gives a `value`, but the checkbox needs
  // `form.box`, which gives `checked`.
  return (
    <Stack gap={4}>
      <SignatureField
        {...form.field('signature')}
        label={t(texts.signature)}
        padLabel={t(texts.signature)}
        required
        testId="signature"
      />
      <Checkbox {...form.box('isOfAge')} label={t(texts.isOfAge)} required testId="of-age" />
    </Stack>
  );
}

/**
 * The page context is given by hand, since the sample is not opened through navigation: it reports
 * a page below to return to, and that this one is shown.
 */
export function FormInSteps() {
  return (
    <Sample name="in steps on a phone, on one page elsewhere; what is missing brings its step up" wide>
      <Screen height={720}>
        <PageContext value={{ canPop: true, isShown: () => true }}>
          <BuyDevice />
        </PageContext>
      </Screen>
    </Sample>
  );
}
