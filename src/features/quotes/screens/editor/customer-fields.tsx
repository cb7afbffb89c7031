/*
 * Edits the customer part of a quote draft, in one of two forms. The customer id in the form
 * decides between them: with an id, the customer is a fixed row that can be removed; without one,
 * name and phone are typed. Picking and removing both write to the shared form, and the change of
 * id is what switches the view.
 */
import { mdiAccountOutline, mdiAccountSearchOutline, mdiClose } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { customer, name, phone } from '#core/l10n/words.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { FormGrid } from '#core/ui/form/form-grid.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { pickCustomer } from '#features/customers/index.ts';
import type { QuoteDraft } from '../../data/draft/quote-draft.ts';
import * as texts from './texts.ts';

/** The customer: one from the shop's list, one whose name is typed, or none. */
export function CustomerFields({ form }: { form: FormOf<QuoteDraft> }) {
  const t = useText();
  const container = useContainer();
  // Typing a name leaves the id null, so the fields stay open while someone writes.
  const isKnown = form.values.customerId !== null;

  // Overwrites a name and phone that were already typed. If the dialog returns nobody, the form
  // keeps what it had.
  async function pick() {
    const picked = await pickCustomer(container, { mayBeNew: true });
    if (!picked) return;
    // The three values change in one call, so the id never stands beside the name or phone of
    // somebody else. A customer without a phone gets an empty string, which also clears a number
    // typed before.
    form.change({
      customerId: picked.id,
      customerName: picked.name,
      customerPhone: picked.phone ?? '',
    });
  }

  return (
    <Section
      title={t(customer)}
      action={
        !isKnown && {
          label: t(texts.pickACustomer),
          icon: mdiAccountSearchOutline,
          onPress: pick,
          testId: 'quote-customer-pick',
        }
      }
    >
      {isKnown ? <KnownCustomer form={form} /> : <PassingCustomer form={form} />}
    </Section>
  );
}

/**
 * Shows the name and phone as plain text, because they belong to the picked customer. Removing the
 * customer empties all three values; clearing the id alone would leave the old name and phone in
 * the typed fields.
 */
function KnownCustomer({ form }: { form: FormOf<QuoteDraft> }) {
  const t = useText();
  const format = useFormats();
  const { customerName, customerPhone } = form.values;
  return (
    <SectionRow
      start={<Icon path={mdiAccountOutline} />}
      label={customerName || '—'}
      detail={customerPhone && format.phone(customerPhone)}
      end={
        <IconButton
          label={t(texts.removeCustomer)}
          icon={mdiClose}
          onPress={() => form.change({ customerId: null, customerName: '', customerPhone: '' })}
          testId="quote-customer-clear"
        />
      }
      testId="quote-customer"
    />
  );
}

/**
 * Both fields write straight to the draft without touching the customer id. The pick button of the
 * section therefore stays available beside them.
 */
function PassingCustomer({ form }: { form: FormOf<QuoteDraft> }) {
  const t = useText();
  return (
    <Stack>
      <Note>{t(texts.passingCustomer)}</Note>
      <FormGrid>
        <PersonNameField {...form.field('customerName')} label={t(name)} testId="quote-customer-name" />
        <PhoneField {...form.field('customerPhone')} label={t(phone)} testId="quote-customer-phone" />
      </FormGrid>
      <Note>{t(texts.customerIsOptional)}</Note>
    </Stack>
  );
}
