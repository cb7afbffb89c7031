/*
 * Holds two lookup tables of plain sentences that tell how a write can be undone. The first is
 * keyed by table name, with the operation appended after a space where it differs from the table's
 * ordinary writes, as in 'customers delete' beside 'customers'. The second is keyed by the start
 * of a server address. Values are built from a few shared phrases and two helpers, so that equal
 * answers read alike in both tables. Keys are plain strings that the compiler doesn't tie to real
 * tables or routes, so a renamed table or address has to be renamed here by hand.
 */
import type { Slip } from './slips.ts';

/** Tried in `ways-back.test.ts`, with all sums. */
const tried = (...slips: readonly Slip[]) => slips.join(', ');

/**
 * For rows that are put right where they were entered: saving the form again replaces the wrong
 * value, so no separate undo step is described.
 */
const sameForm = 'the same form';
/**
 * Marks tables without an undo in the app, which differs from a final write: nothing about the
 * data forbids a correction. Once such a table gets a form, its entry has to change to the way
 * back which that form offers.
 */
const noForm = 'the server keeps them: the app has no form for them yet';
/**
 * Puts 'none: ' before the reason, so isFinal('it was read') gives 'none: it was read'. The reason
 * is required by the signature: a write without a way back has to say why, or what protects people
 * beforehand, such as a question or a preview.
 */
const isFinal = (why: string) => `none: ${why}`;

/**
 * How people put right what devices write, by table or by operation. Whoever gives a right to write something says here how it is
 * taken back, or why it can't be.
 */
export const waysBackOfWrites: Readonly<Record<string, string>> = {
  device_categories: noForm,
  common_problems: noForm,
  labor_price_list: noForm,
  message_templates: noForm,
  customers: sameForm,
  'customers delete': isFinal('only customers without repairs and money can be deleted, after a question'),
  customer_phones: sameForm,
  cases: tried('charge a fee', 'take in a repair'),
  'cases delete': isFinal('only repairs without money and parts can be deleted, with a reason'),
  'cases transition':
    'the next step, another price or answer, or a return; a cancelled repair is taken in anew, and its dialog says so',
  case_cycles: 'the return is cancelled',
  case_items: sameForm,
  case_contacts: 'another contact: the latest one counts',
  quote_versions: 'another price, until the repair is completed',
  case_parts: `${tried('build in five parts')}; one of an earlier visit stays, and the stock is corrected`,
  case_notes: 'the note is deleted',
  messages: isFinal('the customer has the message; a waiting one can be dropped'),
  part_categories: noForm,
  suppliers: noForm,
  parts: sameForm,
  stock_movements: tried(
    'receive fifty pieces',
    'receive five at a wrong price',
    'correct the stock',
    'build in five parts',
  ),
  inventory_counts: tried('count the stock'),
  inventory_count_lines: 'counted again',
  payments: tried('pay a part', 'pay too much', 'pay with a cheque', 'leave a deposit', 'spend credit'),
  'payments delete': 'the payment is taken anew; the history shows both',
  payment_allocations: tried('pay a part', 'spend credit'),
  cash_sessions: 'a new session; the count of a closed one is final, and its dialog says so',
  expenses: tried('note an expense'),
  sales: tried('buy on credit', 'write off all debts'),
  sale_lines: tried('buy on credit', 'sell a part', 'sell a phone'),
  quotes: 'the same form until the customer has said yes; after that it is cancelled, and a copy goes on',
  quote_items: sameForm,
  quote_lines: sameForm,
  used_devices: tried('buy a phone'),
  'used_devices transition':
    'back into stock after a seizure; one that was returned is bought anew, one written off is lost, and their dialogs say so',
};

/** The same for what only the server does, by the beginning of its address. */
export const waysBackOfCalls: Readonly<Record<string, string>> = {
  '/customers/:id/payments': tried('leave money on account', 'pay debts'),
  '/refunds': tried('refund', 'refund the credit'),
  '/write-offs': tried('write off', 'write off all debts'),
  '/payments/:id/reverse': 'the payment is taken anew; both stay in the books',
  '/customers/merge': isFinal('a preview shows first what is joined'),
  '/customers/:id/anonymize': isFinal('the customer has asked to be forgotten'),
  '/parts': sameForm,
  '/stock/supplier-returns': tried('correct the stock'),
  '/imports': 'the import is undone',
  '/users': 'the invitation is cancelled, or the member changed',
  '/roles': sameForm,
  '/devices': 'the device signs in again',
  '/attachments': 'the file is replaced',
  '/expenses/:id/receipt': 'the receipt is replaced',
  '/used-devices': 'the paper is replaced',
  '/cases/:case/items/:item/secret': sameForm,
  '/cases/:case/documents': isFinal('a print is on paper'),
  '/cases/:id/messages/prepare': 'nothing is sent yet',
  '/settings': sameForm,
  '/onboarding': 'the settings',
  '/me': sameForm,
  '/notifications': isFinal('it was read'),
  '/support': 'another message',
  '/exports': 'the file is thrown away',
  '/backups': 'the file is thrown away',
  '/auth': 'signing out',
  '/broadcasting': 'signing out',
  '/sync': 'what the rows written by it have',
};
