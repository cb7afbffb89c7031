/*
 * Defines the actions on a customer in one table that takes a list entry as well as a full
 * profile. Each action has a label, an icon and a run function that hands over to navigation, the
 * phone, or another feature or dialog. Where an action depends on the customer, fits decides,
 * either by isKnown or by whether there is a number.
 */
import { mdiAccountOutline, mdiCashPlus, mdiMerge, mdiPhoneOutline, mdiPlus, mdiWhatsapp } from '@mdi/js';
import { call, collectPayment, open } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { callPhone, openWhatsApp } from '#core/phone/contact.ts';
import type { RecordAction } from '#core/ui/actions/record-actions.ts';
import { beginRepair } from '#features/cases/index.ts';
import { takeCustomerPayment } from '#features/payments/index.ts';
import { chatNumberOf } from '../data/chat-number.ts';
import type { CustomerSummary } from '../data/customer-list.ts';
import { type CustomerProfile, customerDetailProvider, primaryPhoneOf } from '../data/customer-profile.ts';
import { customerPath } from '../paths.ts';
import { merge, needsInternet, newRepair } from '../texts.ts';
import { mergeCustomer } from './merge/merge-dialog.tsx';

type Customer = CustomerSummary | CustomerProfile;

/**
 * Only a profile has phones, which tells the two shapes apart. Without a number the result is null
 * or undefined, so callers test it or supply a fallback.
 */
const phoneOf = (customer: Customer) =>
  'phones' in customer ? primaryPhoneOf(customer)?.phone : customer.primaryPhone;

/** False for an anonymised customer, of whom only payments and repairs are left. */
export const isKnown = ({ anonymizedAt }: Pick<Customer, 'anonymizedAt'>): boolean => anonymizedAt === null;

/** What can be done with a customer, from a list or on their page. */
export const customerActions = {
  open: {
    label: open,
    icon: mdiAccountOutline,
    run: (container, { id }) => void container.read(navigatorProvider).push(customerPath(id)),
  },
  newRepair: {
    label: newRepair,
    icon: mdiPlus,
    needs: ['cases.create'],
    fits: isKnown,
    run: (container, { id }) => beginRepair(container, id),
  },
  call: {
    label: call,
    icon: mdiPhoneOutline,
    intent: 'communicate',
    fits: (customer) => Boolean(phoneOf(customer)),
    async run(container, customer) {
      // The list only knows the main number, where somebody else may have answered.
      const known = await container.load(customerDetailProvider(customer.id));
      // The number from the loaded profile comes first. If no profile or number came back, the
      // number already at hand is called. The assertion relies on fits, so run must not be called
      // for a customer who fails it.
      callPhone(container, (known && phoneOf(known)) ?? phoneOf(customer)!);
    },
  },
  whatsapp: {
    label: text('WhatsApp', 'WhatsApp', 'WhatsApp'),
    icon: mdiWhatsapp,
    intent: 'communicate',
    fits: (customer) => Boolean(phoneOf(customer)),
    // chatNumberOf finds the number by id, so it need not be the one that fits has tested.
    run: async (container, { id }) => openWhatsApp(container, await chatNumberOf(container, id)),
  },
  collect: {
    label: collectPayment,
    icon: mdiCashPlus,
    intent: 'positive',
    needs: ['payments.create'],
    fits: isKnown,
    offline: needsInternet,
    run: (container, { id }) => takeCustomerPayment(container, id),
  },
  merge: {
    label: merge,
    icon: mdiMerge,
    needs: ['customers.merge'],
    fits: isKnown,
    offline: needsInternet,
    // Gives the dialog primaryPhone in the same form for both shapes: a profile's number is taken
    // from its phones, and a missing one becomes null instead of undefined.
    run: (container, customer) =>
      mergeCustomer(container, { ...customer, primaryPhone: phoneOf(customer) ?? null }),
  },
} satisfies Record<string, RecordAction<Customer>>;
