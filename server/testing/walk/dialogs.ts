import type { Screen } from './screen.tsx';

const PRICE = 100_000;

type Choose = <T extends string>(options: readonly T[]) => T;
type Answer = (screen: Screen, choose: Choose) => Promise<void>;

/** How people fill in the dialogs that ask for more than a text, by the name of the button that saves. */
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
    for (const device of screen.all(/^decision-\d+(?=-accept$)/)) {
      await screen.press(choose([`${device}-accept`, `${device}-refuse`].filter(screen.has)));
      const price = `${device}-price`;
      if (screen.has(price) && choose(['as offered', 'for less']) === 'for less') {
        await screen.type(price, PRICE / 2);
      }
    }
  },
  async 'handover-confirm'(screen, choose) {
    for (const device of screen.all(/^handover-item-\d+$/)) await screen.tick(device, true);
    const ways = ['handover-leave-debt', 'handover-collect'].filter(screen.has);
    if (ways.length > 0) await screen.press(choose(ways));
  },
};

/** Fills in the dialog that is open in one of the ways there are, and saves it. False if there is nothing to save. */
export async function answer(screen: Screen, choose: Choose): Promise<boolean> {
  const known = Object.keys(answers).find(screen.has);
  if (known) await answers[known]!(screen, choose);
  if (!screen.has('primary')) return false;
  await screen.press('primary');
  return true;
}
