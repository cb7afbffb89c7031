import type { Screen } from './screen.tsx';

/** Buttons that only print, call, write to the customer or show something. */
export const besides =
  /print|send|whatsapp|sms|call|notify|duplicate|history|statement|slip|rotate|view|new-for|breadcrumb|overflow|menu$|photo|reveal|-close$|-keep$/;

const PRICE = 100_000;

type Choose = <T extends string>(options: readonly T[]) => T;
type Answer = (screen: Screen, choose: Choose) => Promise<void>;

const wholeDinars = (amount: number) => Math.ceil(amount / 100) * 100;

/** How people fill in the dialogs that leave them a choice, by the name of the button that saves. */
const answers: Readonly<Record<string, Answer>> = {
  async 'diag-save'(screen, choose) {
    for (const found of screen.all(/^diag-\d+-found$/)) {
      const device = found.slice(0, -'-found'.length);
      const verdict = choose(['has a price', 'costs nothing', 'is lost']);
      await screen.type(found, 'Oxydé');
      await screen.tick(`${device}-not-repairable`, verdict === 'is lost');
      if (verdict === 'is lost') await screen.type(`${device}-reason`, 'Carte mère');
      else if (screen.has(`${device}-price`)) {
        await screen.type(`${device}-price`, verdict === 'has a price' ? PRICE : 0);
      }
    }
  },
  async 'contact-save'(screen, choose) {
    await screen.press('contact-channel-call');
    await screen.press('contact-outcome-reached');
    const devices = [...new Set(screen.all(/^decision-\d+(?=-(accept|refuse)$)/))];
    for (const device of devices) {
      const answers = [`${device}-accept`, `${device}-refuse`].filter(screen.has);
      // Whoever has answered before says something else, at least of the first device.
      await screen.press(
        choose(answers.filter((answer) => device !== devices[0] || !screen.valueOf(answer))),
      );
      const price = `${device}-price`;
      if (screen.has(price) && choose(['as offered', 'for less']) === 'for less') {
        await screen.type(price, PRICE / 2);
      }
    }
  },
  async 'requote-save'(screen, choose) {
    const [first, ...others] = screen.all(/^requote-price-.*/);
    for (const price of [
      first!,
      ...others.filter(() => choose(['also changes', 'stays']) === 'also changes'),
    ]) {
      const former = Number(screen.valueOf(price) ?? 0);
      await screen.type(price, choose(['dearer', 'free']) === 'free' && former > 0 ? 0 : former + PRICE);
    }
  },
  async 'handover-confirm'(screen, choose) {
    for (const device of screen.all(/^handover-item-\d+$/)) await screen.tick(device, true);
    const ways = ['handover-leave-debt', 'handover-collect'].filter(screen.has);
    if (ways.length > 0) await screen.press(choose(ways));
  },
  async 'reopen-submit'(screen, choose) {
    const [first, ...others] = screen.all(/^reopen-item-\d+$/);
    if (first) await screen.tick(first, true);
    for (const device of others) await screen.tick(device, choose(['comes back', 'stays']) === 'comes back');
    if (screen.has('reopen-labor-free')) {
      await screen.tick('reopen-labor-free', choose(['under warranty', 'is paid']) === 'under warranty');
    }
  },
  async 'cancel-confirm'(screen, choose) {
    await screen.press('cancel-reason-duplicate');
    const handlings = screen.all(/^cancel-handling-.*/).filter(screen.has);
    if (handlings.length > 0) await screen.press(choose(handlings));
    await screen.type('cancel-confirm-word', 'ANNULER');
  },
  async 'payment-submit'(screen, choose) {
    const owed = Number(screen.valueOf('payment-amount') ?? 0);
    const amount = choose(owed > 0 ? ['all', 'a part', 'too much'] : ['too much']);
    if (amount === 'a part') await screen.type('payment-amount', wholeDinars(owed / 2));
    if (amount === 'too much') await screen.type('payment-amount', wholeDinars(owed) + PRICE);
    await screen.press(choose(screen.all(/^payment-method-.*/).filter(screen.has)));
    if (screen.has('payment-reference')) await screen.type('payment-reference', '1234567');
    if (screen.has('payment-overpayment-confirm')) await screen.tick('payment-overpayment-confirm', true);
  },
  async 'quote-decision-submit'(screen, choose) {
    await screen.press(choose(screen.all(/^quote-channel-.*/)));
  },
  async 'customer-merge-confirm'(screen) {
    if (!screen.has('customer-merge-search')) return;
    await screen.type('customer-merge-search', 'Amel');
    await screen.press('customer-merge-pick-1');
  },
  async 'customer-anonymize-confirm'(screen) {
    await screen.type('customer-anonymize-reason', 'À sa demande');
    await screen.type('customer-anonymize-word', 'ANONYMISER');
  },
  async 'picker-submit'(screen) {
    await screen.press(screen.all(/^picker-part-.*/)[0]!);
  },
  async 'item-form-save'(screen) {
    await screen.press(screen.all(/^intake-item-\d+-category-.*/)[0]!);
    await screen.type(screen.all(/^intake-item-\d+-problem$/)[0]!, 'Vitre');
  },
};

/** Fills in the open dialog and saves it, or chooses something. Returns the button, if there is one to press. */
export async function answer(screen: Screen, choose: Choose): Promise<string | undefined> {
  const known = Object.keys(answers).find(screen.shows);
  if (known) await answers[known]!(screen, choose);
  else await fillAll(screen);
  const ways = screen.buttons.filter((name) => !besides.test(name));
  if (ways.length === 0) return undefined;
  const button = screen.has('primary') ? 'primary' : choose(ways);
  await screen.press(button);
  return button;
}

/** Fills in all that is empty. */
export async function fillAll(screen: Screen): Promise<void> {
  for (const field of screen.fields) {
    const value = screen.valueOf(field);
    if (value === '') await screen.type(field, 'Carte mère');
    if (value === undefined) await screen.type(field, PRICE);
  }
}
