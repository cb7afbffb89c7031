import { setTimeout } from 'node:timers/promises';
import type { Container } from '#core/providers/index.ts';
import type { Curiosity } from './curiosity.ts';
import { answer, besides, fillAll } from './dialogs.ts';
import { Screen } from './screen.tsx';

/** Whoever has made so many goes in circles. */
const MOST_CHOICES = 20;

interface Step {
  /** The button that was pressed, and what was chosen in its dialogs. Empty if nothing was offered. */
  readonly choices: readonly string[];
  readonly faults: readonly string[];
}

/** Longer than anything takes, even on a busy machine. */
const PATIENCE_MS = 60_000;

/** Does one of the things that a page offers, through all the dialogs that it opens. */
export async function takeStep(
  device: Container,
  page: string,
  curiosity: Curiosity,
  buttons = /./,
): Promise<Step> {
  const choices: string[] = [];
  const late = setTimeout(PATIENCE_MS, [`Never ends on ${page}`], { ref: false });
  const faults = await Promise.race([press(), late]);
  return { choices, faults: faults.map(String) };

  async function press(): Promise<unknown[]> {
    const screen = await Screen.open(device, page);
    const situation = screen.words;
    const choose = <T extends string>(options: readonly T[]): T => {
      const chosen = curiosity.choose([situation, ...choices].join(' > '), options);
      choices.push(chosen);
      return chosen;
    };
    const offered = screen.buttons.filter((name) => buttons.test(name) && !besides.test(name));
    if (offered.length > 0) {
      const button = choose(offered);
      // A form on the page itself.
      if (button.endsWith('-submit')) await fillAll(screen);
      await screen.press(button);
    }
    const stuck = await goThroughDialogs(screen, choose, choices);
    return [...stuck, ...(await screen.close())];
  }
}

async function goThroughDialogs(
  screen: Screen,
  choose: <T extends string>(options: readonly T[]) => T,
  choices: readonly string[],
): Promise<string[]> {
  for (let { dialog } = screen; dialog; { dialog } = screen) {
    const before = screen.words;
    const pressed = await answer(screen, choose);
    if (!pressed) break;
    const isSaved = pressed !== 'primary' || screen.dialog !== dialog || screen.words !== before;
    if (!isSaved || choices.length > MOST_CHOICES) return [`Can't be saved: ${screen.words}`];
  }
  return [];
}
