import type { Container } from '#core/providers/index.ts';
import type { Curiosity } from './curiosity.ts';
import { answer } from './dialogs.ts';
import { Screen } from './screen.tsx';

/** What only prints, calls, writes to the customer or shows something. */
const besides =
  /print|whatsapp|sms|call|notify|duplicate|history|rotate|view|new-for|breadcrumb|overflow|menu$|photo/;

export interface Step {
  /** The button that was pressed, and what was chosen in its dialogs. Empty if nothing was offered. */
  readonly choices: readonly string[];
  readonly faults: readonly string[];
}

/** Does one of the things that a page offers, through all the dialogs that it opens. */
export async function takeStep(
  device: Container,
  url: string,
  { curiosity, buttons = /./ }: { curiosity: Curiosity; buttons?: RegExp },
): Promise<Step> {
  const screen = await Screen.open(device, url);
  const offered = screen.buttons.filter((name) => buttons.test(name) && !besides.test(name));
  const situation = screen.words;
  const choices: string[] = [];
  const choose = <T extends string>(options: readonly T[]): T => {
    const chosen = curiosity.choose([situation, ...choices].join(' > '), options);
    choices.push(chosen);
    return chosen;
  };
  const faults: unknown[] = [];
  if (offered.length > 0) {
    await screen.press(choose(offered));
    faults.push(...(await goThroughDialogs(screen, choose)));
  }
  faults.push(...(await screen.close()));
  return { choices, faults: faults.map(String) };
}

async function goThroughDialogs(screen: Screen, choose: <T extends string>(options: readonly T[]) => T) {
  for (let { dialog } = screen; dialog; { dialog } = screen) {
    const before = screen.words;
    // It only shows something.
    if (!(await answer(screen, choose))) return [];
    if (screen.dialog === dialog && screen.words === before) return [`Goes no further: ${before}`];
  }
  return [];
}
