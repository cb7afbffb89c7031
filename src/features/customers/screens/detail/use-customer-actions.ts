/*
 * Defines what can be done with a customer from their page and sorts it into a next step, visible
 * actions and an overflow menu. Each definition states the permissions it needs, the customers it
 * fits and what it runs; useRecordActions turns the definitions into an `offer` function for the
 * current member. The hook then asks for actions by key and gives each a test id. `newRepair`,
 * `collect` and `merge` come from the shared customerActions.
 */
import {
  mdiAccountCancelOutline,
  mdiAccountOffOutline,
  mdiClockAlertOutline,
  mdiFileDocumentOutline,
  mdiPencilOutline,
  mdiStarOutline,
} from '@mdi/js';
import { navigatorProvider, useNavigator } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { type RecordAction, useRecordActions } from '#core/ui/actions/record-actions.ts';
import { statementTexts } from '#documents/customers/customer-statement.ts';
import { type CustomerFlags, setFlags } from '../../data/customer-flags.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import { customerPath, editCustomerPath } from '../../paths.ts';
import { needsInternet } from '../../texts.ts';
import { anonymiseCustomer } from '../anonymise/anonymise-dialog.tsx';
import { anonymise } from '../anonymise/texts.ts';
import { changeBlacklist } from '../blacklist/blacklist-dialog.tsx';
import { addTitle, editTitle, removeTitle } from '../blacklist/texts.ts';
import { customerActions, isKnown } from '../customer-actions.ts';
import { showStatement } from '../statement/statement-dialog.tsx';
import * as texts from './texts.ts';

/**
 * Builds the `run` of a flag action from a function that works out the new flags. The writer is
 * read and the flags are computed when the action runs. Only the flag concerned is passed on: for
 * a VIP customer the transaction receives `{ isVip: false }`, with no word about late payment.
 */
const mark =
  (flags: (customer: CustomerProfile) => CustomerFlags) =>
  (container: Container, customer: CustomerProfile) =>
    container.read(syncWriterProvider).transaction(setFlags, customer.id, flags(customer));

/**
 * Together with the next test this splits known customers in two, so adding to the blacklist is
 * never offered beside editing or removing. A customer who is not known fails both and gets none
 * of the three.
 */
const isOnBlacklist = (customer: CustomerProfile) => isKnown(customer) && customer.isBlacklisted;
const isOffBlacklist = (customer: CustomerProfile) => isKnown(customer) && !customer.isBlacklisted;

/** The actions on a customer's page. */
const pageActions = {
  ...customerActions,
  statement: {
    label: statementTexts.title,
    icon: mdiFileDocumentOutline,
    intent: 'print',
    needs: ['customers.view', 'payments.view'],
    run: showStatement,
  },
  edit: {
    label: texts.edit,
    icon: mdiPencilOutline,
    needs: ['customers.manage'],
    fits: isKnown,
    // `void` drops the result of the push, so the action returns nothing.
    run: (container, { id }) => void container.read(navigatorProvider).push(editCustomerPath(id)),
  },
  blacklist: {
    label: addTitle,
    icon: mdiAccountCancelOutline,
    intent: 'danger',
    needs: ['customers.manage'],
    fits: isOffBlacklist,
    run: (container, customer) => changeBlacklist(container, customer, 'add'),
  },
  editBlacklist: {
    label: editTitle,
    icon: mdiAccountCancelOutline,
    needs: ['customers.manage'],
    fits: isOnBlacklist,
    run: (container, customer) => changeBlacklist(container, customer, 'edit'),
  },
  unblacklist: {
    label: removeTitle,
    icon: mdiAccountCancelOutline,
    needs: ['customers.manage'],
    fits: isOnBlacklist,
    run: (container, customer) => changeBlacklist(container, customer, 'remove'),
  },
  vip: {
    // The label names the change, not the state: a customer who is VIP now gets the text for
    // removing it. It must agree with the negation in `run`.
    label: ({ isVip }) => (isVip ? texts.removeVip : texts.markVip),
    icon: mdiStarOutline,
    needs: ['customers.manage'],
    fits: isKnown,
    failed: texts.flagsFailed,
    run: mark(({ isVip }) => ({ isVip: !isVip })),
  },
  late: {
    label: ({ paysLate }) => (paysLate ? texts.removeLate : texts.markLate),
    icon: mdiClockAlertOutline,
    needs: ['customers.manage'],
    fits: isKnown,
    failed: texts.flagsFailed,
    run: mark(({ paysLate }) => ({ paysLate: !paysLate })),
  },
  anonymise: {
    label: anonymise,
    icon: mdiAccountOffOutline,
    intent: 'danger',
    needs: ['customers.anonymize'],
    fits: isKnown,
    offline: needsInternet,
    run: anonymiseCustomer,
  },
} satisfies Record<string, RecordAction<CustomerProfile>>;

/** The actions that this member has on the customer, arranged for the page. */
export function useCustomerActions(customer: CustomerProfile) {
  const navigator = useNavigator();
  const offer = useRecordActions(pageActions);
  // Takes the first offered action. If `newRepair` is not offered the array is empty and
  // `nextStep` is undefined.
  const [nextStep] = offer(customer, { newRepair: 'customer-new-case' });
  // Runs after a merge with the id of the customer that was kept. On the page of A, keeping B
  // replaces the page with B's, so that going back does not lead to the merged record; keeping A
  // changes nothing. The result is typed as unknown, hence the string check before it is used in a
  // path.
  const showKept = (kept: unknown) =>
    typeof kept === 'string' && kept !== customer.id && navigator.replace(customerPath(kept));
  // The keys must exist in `pageActions`, and the strings are test ids. Editing is also marked as
  // pinned.
  return {
    nextStep,
    actions: offer(customer, {
      collect: 'customer-collect',
      statement: 'customer-statement-open',
      edit: { testId: 'customer-edit', pinned: true },
    }),
    overflow: offer(customer, {
      merge: { testId: 'customer-merge-open', done: showKept },
      blacklist: 'customer-flag-blacklist',
      editBlacklist: 'customer-flag-blacklist-edit',
      unblacklist: 'customer-flag-unblacklist',
      vip: 'customer-flag-vip',
      late: 'customer-flag-late',
      anonymise: 'customer-anonymize-open',
    }),
  };
}
