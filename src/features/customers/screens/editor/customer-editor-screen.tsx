/*
 * Shows the form that creates or edits one customer. The exported screen first checks the right
 * `customers.manage`, then picks a blank form if there is no id, or loads the stored customer if
 * there is one. A loaded customer is handed down to the editor, which passes it to
 * `useCustomerForm`; that hook supplies the values, the checks and the saving, and reports the
 * saved id back for navigation. The fields hold no state here: each is bound to the shared form
 * object by its field name.
 */
import { useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { customerTypes, smsLanguages } from '#core/codes/customers.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { CodeField } from '#core/ui/fields/code-field.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FullWidth } from '#core/ui/form/form-grid.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { type CustomerProfile, customerDetailProvider } from '../../data/customer-profile.ts';
import { customerMissing } from '../../data/require-customer.ts';
import { customerPath } from '../../paths.ts';
import { newCustomer } from '../../texts.ts';
import { loadFailed } from '../detail/texts.ts';
import { PhoneLines } from './phone-lines.tsx';
import * as texts from './texts.ts';
import { useCustomerForm } from './use-customer-form.ts';

export function CustomerEditorScreen({ customerId }: { customerId?: string }) {
  const t = useText();
  // Checked before anything is loaded, so without this right neither the form nor the customer's
  // details are requested by this screen. The title still tells editing from creating.
  if (!useWatch(currentPermissionsProvider).has('customers.manage')) {
    return (
      <Page title={t(customerId ? texts.editCustomer : newCustomer)} bare>
        <AccessDeniedView />
      </Page>
    );
  }
  // The key ties the state below to one customer. If the id changes while the screen stays
  // mounted, React builds a new `StoredCustomer`, so the remembered profile and the typed values
  // of the former customer can't carry over to the next.
  return customerId ? <StoredCustomer key={customerId} customerId={customerId} /> : <Editor />;
}

/**
 * Loads the customer and chooses between the form and the page that stands in for it. `opened`
 * keeps the latest profile that was seen, which is what the form falls back on once the provider
 * has no data any more.
 */
function StoredCustomer({ customerId }: { customerId: string }) {
  const t = useText();
  const { data } = useWatch(customerDetailProvider(customerId));
  // If a colleague merges this customer into another one, the form stays open, so that what was typed can still be
  // copied.
  const [opened, setOpened] = useState(data);
  // Setting state while rendering makes React render again at once with the new value. The
  // comparison is what ends this: without it, each render would ask for another one. Missing data
  // is skipped, so it never erases the remembered profile.
  if (data && data !== opened) setOpened(data);
  // Fresh data wins. The remembered profile counts only while `data` is undefined or null, such as
  // after a merge.
  const customer = data ?? opened;
  // An anonymised customer has nothing left to edit.
  if (customer && customer.anonymizedAt === null) return <Editor customer={customer} />;
  // Reached when there is no profile at all, because it is loading, failed to load or doesn't
  // exist, and also for an anonymised customer.
  return (
    <Page title={t(texts.editCustomer)} bare>
      <NoDataView
        of={customerDetailProvider(customerId)}
        skeleton={{ variant: 'detail', count: 3 }}
        failed={{ detail: t(loadFailed) }}
        missing={<LoadErrorView title={t(customerMissing)} testId="customer-not-found" />}
      />
    </Page>
  );
}

/**
 * The form itself, for a stored customer or, without one, for a new one. Where a handler is
 * written after the spread of `form.field`, the order matters: it replaces the handler from the
 * spread. For the SMS language, this turns a cleared choice into 'fr', so the form always holds a
 * language.
 */
function Editor({ customer }: { customer?: CustomerProfile }) {
  const t = useText();
  const navigator = useNavigator();
  const form = useCustomerForm({
    stored: customer,
    // After an edit, the form is popped and hands the id back to where it was opened from. After a
    // creation, the new customer's page takes the place of the form, so the filled-in form doesn't
    // stay behind it in the navigation.
    done: (id) => (customer ? navigator.pop(id) : navigator.replace(customerPath(id))),
  });
  // Read from the typed values, not the stored ones, so the company name and the NIF appear as
  // soon as the type is switched. `checkCustomer` uses the same condition, so a hidden field can't
  // block saving.
  const isBusiness = form.values.type === 'business';
  return (
    <FormPage
      title={t(customer ? texts.editCustomer : newCustomer)}
      form={form}
      testIds={{ save: 'customer-save', cancel: 'customer-cancel', message: 'customer-save-error' }}
    >
      <FormSection>
        <PersonNameField {...form.field('name')} label={t(texts.name)} required testId="customer-name" />
        <SegmentedChoice
          {...form.field('type')}
          label={t(texts.type)}
          options={codeOptions(t, customerTypes)}
        />
        {isBusiness && (
          <TextField
            {...form.field('companyName')}
            label={t(texts.companyName)}
            required
            testId="customer-company"
          />
        )}
        {isBusiness && (
          <CodeField {...form.field('nif')} label="NIF" inputMode="numeric" testId="customer-nif" />
        )}
      </FormSection>
      <PhoneLines form={form} customerId={customer?.id} />
      <FormSection>
        <TextField
          {...form.field('email')}
          label={t(texts.email)}
          inputMode="email"
          testId="customer-email"
        />
        <TextField {...form.field('address')} label={t(texts.address)} maxLength={limits.address} />
        <CodeField
          {...form.field('wilaya')}
          label={t(texts.wilaya)}
          inputMode="numeric"
          testId="customer-wilaya"
        />
        <TextField {...form.field('city')} label={t(texts.city)} maxLength={limits.city} />
      </FormSection>
      <FormSection>
        <SelectField
          {...form.field('smsLocale')}
          onChange={(chosen) => form.change({ smsLocale: chosen ?? 'fr' })}
          label={t(texts.smsLocale)}
          helper={t(texts.smsLocaleHint)}
          options={codeOptions(t, smsLanguages)}
        />
        <TextField
          {...form.field('tags')}
          label={t(texts.tags)}
          helper={t(texts.tagsHint)}
          testId="customer-tags"
        />
        <Switch {...form.box('marketingConsent')} label={t(texts.consent)} />
        <FullWidth>
          <TextField
            {...form.field('notes')}
            label={t(texts.notes)}
            lines={3}
            maxLength={limits.notes}
            testId="customer-notes"
          />
        </FullWidth>
      </FormSection>
    </FormPage>
  );
}

/**
 * May stand below the components that use it, because they read it only when they render, after
 * the module has run.
 */
const limits = textLimits.customer;
