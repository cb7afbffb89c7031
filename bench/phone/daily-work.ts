/*
 * Plays the work of a shop as chains of touches on the phone, where the outcome that one touch
 * awaits is mostly what the next one presses. Each round begins on the dashboard and returns to
 * it, so the rounds can follow one another and be repeated. Only some steps go to `note`, and
 * their names must be keys of `aims` in bench/phone.ts, which looks up the list of times by that
 * name.
 */
import type { Phone } from './phone.ts';

/** Notes how long a step took. */
export type Note = (step: string, ms: number) => void;

const home = { button: 'Accueil' };

/** A customer pays a little of what they owe. */
export async function takePayment(phone: Phone, note: Note): Promise<void> {
  await phone.touch('dashboard-counter-quote_accepted', 'tvx-data-list.card.*');
  note('opens a repair', await phone.touch('tvx-data-list.card.*', 'case-amounts'));
  await phone.touch('case-tab-payments', 'case-payments-add');
  note('opens a payment', await phone.touch('case-payments-add', 'payment-submit'));
  await phone.fill('payment-amount', '10');
  // The outcome is a balance whose text differs from the one read just before the touch, as its
  // mere presence would not show that the payment arrived.
  note('takes a payment', await phone.touch('payment-submit', { changed: 'case-amount-balance' }));
  await phone.touch(home, 'dashboard-counters');
}

/** The technician begins with a repair. */
export async function changeStatus(phone: Phone, note: Note): Promise<void> {
  await phone.touch('dashboard-counter-quote_accepted', 'tvx-data-list.card.*');
  await phone.touch('tvx-data-list.card.*', 'case-next');
  // The pressed button is itself the outcome. Waiting for it to appear would end at once, so its
  // text must change.
  note('changes a status', await phone.touch('case-next', { changed: 'case-next' }));
  await phone.touch(home, 'dashboard-counters');
}

/** Somebody brings a device, of which a photo is taken. */
export async function takeIn(phone: Phone, note: Note): Promise<void> {
  note('opens the intake', await phone.touch('tvx_page.fab', 'intake-phone'));
  // Eight random decimals follow the 07: 0.12345678 gives 0712345678, so the rounds hardly ever
  // enter the same number.
  await phone.fill('intake-phone', `07${Math.random().toFixed(8).slice(2)}`);
  await phone.fill('intake-name', 'Zoubida Aït-Kaci');
  note('goes on to its next step', await phone.touch('intake-next', 'intake-item-0-model'));
  await phone.fill('intake-item-0-model', 'Galaxy A54');
  await phone.fill('intake-item-0-problem', 'Écran cassé');
  await phone.touch('intake-item-0-photo-add', 'take-photo.choose');
  // `phone.open` has replaced the click of file inputs in the page, so a generated photo is picked
  // and no file dialog opens.
  note('shows its photo', await phone.touch('take-photo.choose', 'intake-item-0-photo-0'));
  await phone.touch('intake-next', 'intake-submit');
  note('saves an intake with a photo', await phone.touch('intake-submit', 'intake-success-title'));
  await phone.touch('intake-success-open', 'case-detail');
  await phone.touch(home, 'dashboard-counters');
}

/** Somebody buys something at the counter. */
export async function sell(phone: Phone, note: Note): Promise<void> {
  await phone.touch({ button: 'Plus' }, { button: 'Ventes' });
  await phone.touch({ button: 'Ventes' }, 'pos-item-*');
  note('puts an article into the cart', await phone.touch('pos-item-*', 'pos-cart-bar'));
  await phone.touch('pos-cart-bar', 'pos-checkout');
  note('records a sale', await phone.touch('pos-checkout', 'pos-done'));
  await phone.touch('pos-new-sale', 'pos-item-*');
  await phone.touch('tvx_page.back', home);
  await phone.touch(home, 'dashboard-counters');
}

export async function readReports(phone: Phone, note: Note): Promise<void> {
  await phone.touch({ button: 'Plus' }, { button: 'Rapports' });
  await phone.touch({ button: 'Rapports' }, 'report-card-stock');
  // Makes the names 'opens the stock report' and 'opens the revenue report', both keys of `aims`.
  for (const report of ['stock', 'revenue']) {
    note(`opens the ${report} report`, await phone.touch(`report-card-${report}`, 'report-body'));
    await phone.touch('tvx_page.back', 'report-card-stock');
  }
  await phone.touch(home, 'dashboard-counters');
}
