import { useText } from '#core/l10n/language.ts';
import { phoneSearch } from '#core/phone/search-digits.ts';
import type { Container } from '#core/providers/index.ts';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { PickedCustomer } from '../../data/customer-matches.ts';
import { customerDetailProvider, primaryPhoneOf } from '../../data/customer-profile.ts';
import { newCustomer } from '../../texts.ts';
import { blankPhone } from './customer-form.ts';
import * as texts from './texts.ts';
import { useCustomerForm } from './use-customer-form.ts';

/**
 * Adds a customer who was looked for by name or number, such as for a sale on credit, and gives them back to that. Undefined if
 * none was added. Offer it to members with the right `customers.manage`.
 */
export async function askForNewCustomer(
  container: Container,
  searched: string,
): Promise<PickedCustomer | undefined> {
  const id = await showModal<string>(container, <NewCustomerDialog searched={searched} />, { size: 's' });
  const made = id && (await container.load(customerDetailProvider(id)));
  return made ? { id, name: made.name, phone: primaryPhoneOf(made)?.phone ?? null } : undefined;
}

/** Their name and number. All else can be added on their page when nobody waits. */
function NewCustomerDialog({ searched }: { searched: string }) {
  const t = useText();
  const isNumber = phoneSearch(searched) !== undefined;
  const phone = { ...blankPhone, isPrimary: true, number: isNumber ? searched : '' };
  const form = useCustomerForm({
    of: `new-customer ${searched}`,
    begun: { name: isNumber ? '' : searched, phones: [phone] },
    done: useClose<string>(),
  });
  return (
    <FormDialog
      title={t(newCustomer)}
      form={form}
      testIds={{ save: 'customer-save', cancel: 'customer-cancel' }}
    >
      <PersonNameField
        {...form.field('name')}
        label={t(texts.name)}
        required
        autoFocus={isNumber}
        testId="customer-name"
      />
      {form.lines('phones').map((line) => (
        <PhoneField
          key={line.key}
          {...line.field('number')}
          label={t(texts.phoneNumber)}
          required
          autoFocus={!isNumber}
          testId="customer-phone-0"
        />
      ))}
    </FormDialog>
  );
}
