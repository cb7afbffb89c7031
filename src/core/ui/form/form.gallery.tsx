/*
 * Gallery samples of forms in three settings: a two-column page for a new customer, a dialog that
 * takes a payment, and a settings page with its bar in the footer. Each sample hands starting
 * values and a `save` function to `useForm`, then spreads what the form returns for a field into
 * the input that edits it. The save functions answer without a server, so a certain name or a
 * first attempt leads to a refusal, a fault or a lost answer. Payments are remembered in a set
 * outside the components, whereas saved settings live in the state of their component.
 */
import { useState } from 'react';
import { ApiError, errorOfAnswer } from '#core/api/api-error.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { parsePhone } from '#core/phone/phone.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import type { Day } from '#core/time/day.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { AmountField } from '../fields/amount-field.tsx';
import { Checkbox } from '../fields/checkbox.tsx';
import { DateField } from '../fields/date-field.tsx';
import { PhoneField } from '../fields/phone-field.tsx';
import { RadioGroup } from '../fields/radio-group.tsx';
import { SelectField } from '../fields/select-field.tsx';
import { Switch } from '../fields/switch.tsx';
import { TextField } from '../fields/text-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Screen } from '../gallery/screen.tsx';
import { useClose } from '../modal/modal-scope.ts';
import { showModal } from '../modal/show-modal.ts';
import { Page } from '../page/page.tsx';
import { missing, wrongAmount } from './checks.ts';
import { Form } from './form.tsx';
import { FormBody, formWidths } from './form-body.tsx';
import { FormDialog } from './form-dialog.tsx';
import { FullWidth } from './form-grid.tsx';
import { FormPage } from './form-page.tsx';
import type { Problems } from './form-problems.ts';
import { FormSection } from './form-section.tsx';
import { SaveBar } from './save-bar.tsx';
import { useForm } from './use-form.ts';

/**
 * The arguments of `text` are French, English and Arabic, in that order. The payment dialog takes
 * its `note` label from here too, so a change to that entry shows in both forms.
 */
const texts = {
  newCustomer: text('Nouveau client', 'New customer', 'زبون جديد'),
  contact: text('Coordonnées', 'Contact', 'معلومات الاتصال'),
  terms: text('Conditions', 'Terms', 'الشروط'),
  kind: text('Type', 'Type', 'النوع'),
  person: text('Particulier', 'Individual', 'فرد'),
  company: text('Entreprise', 'Company', 'شركة'),
  name: text('Nom', 'Name', 'الاسم'),
  phone: text('Téléphone', 'Phone', 'الهاتف'),
  addPhone: text('Ajouter un téléphone', 'Add a phone', 'إضافة رقم هاتف'),
  remove: text('Retirer', 'Remove', 'إزالة'),
  invalidPhone: text('Numéro invalide.', 'Invalid number.', 'رقم غير صالح.'),
  note: text('Note', 'Note', 'ملاحظة'),
  language: text('Langue des messages', 'Language of messages', 'لغة الرسائل'),
  credit: text('Crédit accordé', 'Credit limit', 'حد الدين'),
  since: text('Client depuis', 'Customer since', 'زبون منذ'),
  agrees: text('Accepte les messages', 'Agrees to messages', 'يوافق على الرسائل'),
  notSaved: text(
    "Impossible d'enregistrer le client. Réessayez.",
    'Could not save the customer. Try again.',
    'تعذّر حفظ الزبون. حاول مرة أخرى.',
  ),
};

/**
 * Resolves after 600 ms and doesn't reject, so it makes a save take time without deciding how it
 * ends.
 */
const pause = () => new Promise((resolve) => setTimeout(resolve, 600));

/** Replaces the server. It refuses a customer called `x`, also for a field that the form does not show. */
async function createCustomer({ name }: Customer): Promise<void> {
  // The keys are field names. `name` is a field of `Customer`, while `tax_number` is not, so that
  // message has no input of its own to appear at.
  const errors = { name: 'Refusé : x', tax_number: 'NIF : 15 chiffres' };
  // The comparison is exact: `x` is refused, `X` is not. It comes before the pause, so this
  // refusal arrives without the delay of the other outcomes.
  if (name === 'x')
    throw errorOfAnswer(422, new Headers(), JSON.stringify({ code: 'validation_failed', errors }));
  await pause();
  // A plain `TypeError`, unlike the `ApiError` kinds used elsewhere here, carries no code or field
  // messages from a server. The form has to cope with it as a fault in the program.
  if (name === 'y') throw new TypeError('a fault of the app');
}

/**
 * The values as they stand while somebody is typing, not a finished customer. That is why
 * `language`, `credit` and `since` may still be undefined, and `checkCustomer` decides whether
 * they can be saved like that.
 */
interface Customer {
  readonly kind: 'person' | 'company';
  readonly name: string;
  /**
   * Each phone is an object rather than a bare string, because a line of the form addresses its
   * inputs by field name, as in `phone.field('number')`.
   */
  readonly phones: readonly { readonly number: string }[];
  readonly note: string;
  readonly language: 'fr' | 'ar' | undefined;
  readonly credit: TypedNumber;
  readonly since: Day | undefined;
  readonly agrees: boolean;
}

/**
 * The form starts with one empty phone line, so there is a phone input before anybody presses the
 * button that adds one. An empty list would show none.
 */
const noCustomer: Customer = {
  kind: 'person',
  name: '',
  phones: [{ number: '' }],
  note: '',
  language: undefined,
  credit: undefined,
  since: undefined,
  agrees: false,
};

/**
 * Gives the problems in the shape of the values, with undefined where there is nothing to correct.
 * Phones keep their positions: if only the second of two can't be parsed, the result is `[{
 * number: undefined }, { number: texts.invalidPhone }]`. `kind` and `note` have no rule. `credit`
 * is not tested with `missing`, which agrees with its input not being marked as required.
 */
function checkCustomer(customer: Customer): Problems<Customer> {
  return {
    name: missing(customer.name),
    phones: customer.phones.map(({ number }) => ({
      number: parsePhone(number) ? undefined : texts.invalidPhone,
    })),
    language: missing(customer.language),
    credit: wrongAmount(customer.credit),
    since: missing(customer.since),
    agrees: missing(customer.agrees),
  };
}

/** A page with a form. Copy this one. */
function NewCustomer() {
  const t = useText();
  const form = useForm(noCustomer, {
    check: checkCustomer,
    save: createCustomer,
    failed: texts.notSaved,
  });
  // Phone inputs are keyed by `phone.key` instead of their index, so when one is removed from the
  // middle React keeps the others matched to their own lines. The remove button needs more than
  // one phone, so the last line stays. An added line must have the same shape as those in
  // `noCustomer`.
  return (
    <FormPage
      title={t(texts.newCustomer)}
      form={form}
      columns={2}
      testIds={{ save: 'save', cancel: 'cancel' }}
    >
      <FormSection title={t(texts.contact)}>
        <FullWidth>
          <RadioGroup
            {...form.field('kind')}
            label={t(texts.kind)}
            options={[
              { value: 'person', label: t(texts.person) },
              { value: 'company', label: t(texts.company) },
            ]}
            row
          />
        </FullWidth>
        <TextField {...form.field('name')} label={t(texts.name)} required testId="name" />
        {form.lines('phones').map((phone) => (
          <PhoneField
            key={phone.key}
            {...phone.field('number')}
            label={t(texts.phone)}
            required
            testId="phone"
            end={
              form.values.phones.length > 1 && (
                <IntentButton label={t(texts.remove)} variant="transparent" onPress={phone.remove} />
              )
            }
          />
        ))}
        <IntentButton
          label={t(texts.addPhone)}
          variant="outline"
          onPress={() => form.addLine('phones', { number: '' })}
          testId="add-phone"
        />
        <FullWidth>
          <TextField
            {...form.field('note')}
            label={t(texts.note)}
            lines={3}
            maxLength={40}
            testId="customer-note"
          />
        </FullWidth>
      </FormSection>
      <FormSection title={t(texts.terms)}>
        <SelectField
          {...form.field('language')}
          label={t(texts.language)}
          options={[
            { value: 'fr', label: 'Français' },
            { value: 'ar', label: 'العربية' },
          ]}
          required
          testId="language"
        />
        <AmountField {...form.field('credit')} label={t(texts.credit)} testId="credit" />
        <DateField {...form.field('since')} label={t(texts.since)} required testId="since" />
        <Checkbox {...form.box('agrees')} label={t(texts.agrees)} required testId="agrees" />
      </FormSection>
    </FormPage>
  );
}

/**
 * Provides the page context itself, with fixed answers: there is a page to go back to, and this
 * one counts as shown.
 */
export function CustomerForm() {
  return (
    <Sample name="a page to fill in; the server refuses the name x, and y meets a fault" wide>
      <Screen height={720}>
        <PageContext value={{ canPop: true, isShown: () => true }}>
          <NewCustomer />
        </PageContext>
      </Screen>
    </Sample>
  );
}

/**
 * Title and button share a word in French but differ in English and Arabic, so they need separate
 * entries.
 */
const payment = {
  title: text('Encaisser', 'Collect payment', 'تحصيل دفعة'),
  collect: text('Encaisser', 'Collect', 'تحصيل'),
  amount: text('Montant', 'Amount', 'المبلغ'),
};

/** Replaces the shop's payments. */
const booked = new Set<string>();

/** Asks for a payment, and returns its id. Dialogs are opened this way, as promises. */
function collectPayment(container: Container, balance: number): Promise<string | undefined> {
  // The promise resolves to the id with which the dialog is closed, and its type also allows
  // undefined. The type argument here has to agree with `useClose<string>()` in the dialog.
  return showModal<string>(container, <PaymentDialog balance={balance} />, { size: 's' });
}

function PaymentDialog({ balance }: { balance: number }) {
  const t = useText();
  // Dialogs share the address `dialog`, so `of` has to tell what this one is about. With a balance
  // of 450000 it is `payment 450000`, and typed values are not offered in a dialog about something
  // else.
  const form = useForm(
    { amount: balance as TypedNumber, note: '' },
    {
      of: `payment ${balance}`,
      // `wrongAmount` is only asked once an amount is there, so an empty input gets the message of
      // `missing`. This amount is required, unlike the customer's credit.
      check: ({ amount }) => ({ amount: missing(amount) ?? wrongAmount(amount) }),
      // Imitates a payment that arrives although its answer is lost. The first call with an id
      // books it and throws a timeout. Another try with the same id finds it, leaves the set at
      // one entry and returns the id, which `done` receives to close the dialog.
      async save(_payment, { id }) {
        await pause();
        // Has to be looked up before the id is added. Afterwards each id would be known, and the
        // first try would not fail.
        const isKnown = booked.has(id);
        booked.add(id);
        if (!isKnown) throw new ApiError('timeout', 'timeout');
        return id;
      },
      done: useClose<string>(),
    },
  );
  return (
    <FormDialog
      title={t(payment.title)}
      form={form}
      saveLabel={t(payment.collect)}
      saveIntent="positive"
      testIds={{ save: 'collect', cancel: 'keep' }}
    >
      <AmountField {...form.field('amount')} label={t(payment.amount)} required testId="amount" />
      <TextField {...form.field('note')} label={t(texts.note)} testId="note" />
    </FormDialog>
  );
}

/**
 * `booked` is outside React, so a change to it redraws nothing. Its size is copied into state for
 * the output.
 */
export function Payment() {
  const t = useText();
  const container = useContainer();
  const [count, setCount] = useState(0);
  return (
    <Sample name="a form in a dialog; the first answer is lost, and there is still one payment">
      <IntentButton
        label={t(payment.title)}
        onPress={async () => {
          // Waits until the dialog has closed, with or without an id. A payment that was booked
          // before the user gave up after the timeout is therefore counted as well.
          await collectPayment(container, 450_000);
          setCount(booked.size);
        }}
        testId="payment"
      />
      <output data-testid="payments">{count}</output>
    </Sample>
  );
}

const settings = {
  title: text('Messages', 'Messages', 'الرسائل'),
  reminders: text('Rappels automatiques', 'Automatic reminders', 'تذكيرات تلقائية'),
  remindersExplained: text(
    "Trois jours après la réparation, si le téléphone n'est pas retiré.",
    'Three days after the repair, if the phone was not collected.',
    'بعد ثلاثة أيام من الإصلاح إذا لم يُستلم الهاتف.',
  ),
  signature: text('Signature', 'Signature', 'التوقيع'),
};

/**
 * Puts a page together from its parts instead of using `FormPage`. The bar is in the footer,
 * outside `Form`, so both must be given the same `form` object.
 */
export function SettingsPage() {
  const t = useText();
  // What was saved last. `save` replaces it after the pause, and the next render hands the new
  // values to `useForm` as its record.
  const [stored, setStored] = useState({ reminders: true, signature: 'Atelier Benali, Alger' });
  const form = useForm(stored, {
    async save(changed) {
      await pause();
      setStored(changed);
    },
  });
  return (
    <Sample name="settings, whose bar comes up with the first change" wide>
      <Screen height={360}>
        <Page title={t(settings.title)} maxWidth={formWidths[1]} footer={<SaveBar form={form} />}>
          <Form form={form}>
            <FormBody>
              <FormSection>
                <Switch
                  {...form.box('reminders')}
                  label={t(settings.reminders)}
                  detail={t(settings.remindersExplained)}
                  testId="reminders"
                />
                <TextField {...form.field('signature')} label={t(settings.signature)} testId="signature" />
              </FormSection>
            </FormBody>
          </Form>
        </Page>
      </Screen>
    </Sample>
  );
}
