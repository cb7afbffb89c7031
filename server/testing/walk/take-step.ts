import { setTimeout } from 'node:timers/promises';
import type { Container } from '#core/providers/index.ts';
import { answer, besides, fillAll } from './dialogs.ts';
import { Screen } from './screen.tsx';

/** Whoever has made so many goes in circles. */
const MOST_CHOICES = 20;

/** Chooses among buttons, or ways to fill in a dialog. The situation is what can be read, and what was chosen since. */
export type Choose = (situation: string, options: readonly string[]) => string;

interface Step {
  readonly situation: string;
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
  chooseIn: Choose,
  buttons = /./,
): Promise<Step> {
  const choices: string[] = [];
  let situation = '';
  const late = setTimeout(PATIENCE_MS, [`Never ends on ${page}`], { ref: false });
  const faults = await Promise.race([visit(), late]);
  return { situation, choices, faults: faults.map(String) };

  async function visit(): Promise<unknown[]> {
    const screen = await Screen.open(device, page);
    situation = screen.words;
    const stuck = await press(screen).catch((error: unknown) => [error]);
    // What people are told of comes first: the rest follows from it.
    return [...(await screen.close()), ...stuck];
  }

  async function press(screen: Screen): Promise<string[]> {
    const choose = <T extends string>(options: readonly T[]): T => {
      const chosen = chooseIn([situation, ...choices].join(' > '), options);
      choices.push(chosen);
      return chosen as T;
    };
    const offered = screen.buttons.filter((name) => buttons.test(name) && !besides.test(name));
    if (offered.length > 0) {
      const button = choose(offered);
      // A form on the page itself.
      if (button.endsWith('-submit')) await fillAll(screen);
      await screen.press(button);
    }
    return goThroughDialogs(screen, choose, choices);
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
