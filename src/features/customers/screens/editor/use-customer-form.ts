import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { type FormOf, useForm } from '#core/ui/form/use-form.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import { createCustomer, updateCustomer } from '../../data/save-customer.ts';
import { blankCustomer, type CustomerForm, checkCustomer, formOfCustomer, inputOf } from './customer-form.ts';
import * as texts from './texts.ts';

interface CustomerFormOptions {
  /** In a dialog: what was searched for. */
  readonly of?: string;
  /** Undefined for a new customer. */
  readonly stored?: CustomerProfile | undefined;
  /** What is known of a new customer already. */
  readonly begun?: Partial<CustomerForm>;
  /** Called with the id of the saved customer. */
  readonly done: (id: string) => unknown;
}

/** The form for a customer, on a page of its own or in a dialog. */
export function useCustomerForm({ of, stored, begun, done }: CustomerFormOptions): FormOf<CustomerForm> {
  const t = useText();
  const container = useContainer();
  return useForm(stored ? formOfCustomer(stored) : { ...blankCustomer, ...begun }, {
    of,
    check: checkCustomer,
    async save(typed, { id, before }) {
      const writer = container.read(syncWriterProvider);
      if (stored) await writer.transaction(updateCustomer, stored.id, inputOf(typed), inputOf(before));
      else await writer.transaction(createCustomer, inputOf(typed), id);
      return stored?.id ?? id;
    },
    failed: texts.notSaved,
    done(id) {
      showSnack(container, t(texts.saved));
      done(id);
    },
  });
}
