import { isClosedStatus } from '#core/codes/cases.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { Container } from '#core/providers/index.ts';
import { troubledStates } from '#core/sync/outbox.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { caseDetailProvider } from '#features/cases/data/detail/case-detail.ts';
import { Random } from '../../sample/random.ts';
import { type BeginningName, beginnings } from './beginnings.ts';
import { Curiosity } from './curiosity.ts';
import { repairIn, type Situation } from './repairs.ts';
import { Screen } from './screen.tsx';
import { openShop, type Role, roles } from './staff.ts';
import { type Choose, takeStep } from './take-step.ts';

/** Something that was begun, and what was done with it. As JSON it can be told again. */
export interface Story {
  readonly begins: BeginningName | Situation;
  readonly steps: readonly Step[];
}

/** Who did something, on which of the pages, the button that they pressed, and what they chose in its dialogs. */
type Step = readonly [role: Role, page: number, ...choices: string[]];

/** The button that leads a repair on. */
const mainButton = /^case-next$/;
/** No repair needs more presses of it, whatever has happened to it before. */
const MOST_PRESSES = 12;

/**
 * A shop whose members do one thing after another with what was begun there.
 *
 *     const walk = await openWalk(seed);
 *     await walk.live(newRepair(random), 5); // five things, then the main button until the repair is closed
 */
export async function openWalk(seed: number) {
  const staff = await openShop();
  const random = new Random(seed);
  const curiosity = new Curiosity(random);
  /** What was pressed before on the way to a closed repair, and where. */
  const leadsToEnd = new Set<string>();

  /** Throws with the shortest way to what goes wrong. */
  async function live(begins: Story['begins'], length: number): Promise<void> {
    const { pages, repairId } = await begin(begins);
    const steps: Step[] = [];
    async function goOn(role: Role, page: number, buttons?: RegExp) {
      const { situation, choices, fault } = await act(role, pages[page]!, curiosity.choose, buttons);
      if (choices.length > 0) steps.push([role, page, ...choices]);
      if (fault) throw new Error(await retell({ begins, steps }, fault));
      return { isOffered: choices.length > 0, place: [situation, ...choices].join(' > ') };
    }
    for (let step = 0; step < length; step++) await goOn(random.pick(roles), random.below(pages.length));
    if (!repairId) return;
    const passed: string[] = [];
    for (let isOffered = true; isOffered; ) {
      const pressed = await goOn('owner', 0, mainButton);
      if (leadsToEnd.has(pressed.place)) break;
      passed.push(pressed.place);
      isOffered = pressed.isOffered;
      if (passed.length > MOST_PRESSES)
        throw new Error(`It goes in circles: ${JSON.stringify({ begins, steps })}`);
    }
    const fault = await deadEnd(pages[0]!, repairId);
    if (fault) throw new Error(await retell({ begins, steps }, fault));
    for (const place of passed) leadsToEnd.add(place);
  }

  /** Does the same again. Returns what goes wrong. */
  async function repeat({ begins, steps }: Story): Promise<string | undefined> {
    const { pages, repairId } = await begin(begins);
    for (const [role, page, ...choices] of steps) {
      const left = [...choices];
      const { fault } = await act(role, pages[page]!, (_, options) => {
        const next = options.find((option) => option === left[0]);
        if (!next) throw new Error(`There is no ${left[0]} among ${options}`);
        left.shift();
        return next;
      });
      if (fault) return fault;
    }
    return repairId && deadEnd(pages[0]!, repairId);
  }

  /** Leaves out what isn't needed to come to the same fault. */
  async function retell(story: Story, fault: string): Promise<string> {
    let { steps } = story;
    for (let place = steps.length - 1; place >= 0; place--) {
      const fewer = steps.toSpliced(place, 1);
      if ((await repeat({ ...story, steps: fewer })) === fault) steps = fewer;
    }
    return `${fault}\nSeed ${seed}. Try it again: STORY='${JSON.stringify({ ...story, steps })}' npm test walk`;
  }

  async function begin(begins: Story['begins']) {
    const { owner } = staff;
    const beginning = typeof begins === 'string' ? beginnings[begins] : repairIn(begins);
    const begun = await owner.read(syncWriterProvider).transaction(beginning);
    await sync(owner);
    return begun;
  }

  async function act(role: Role, page: string, choose: Choose, buttons?: RegExp) {
    const device = staff[role];
    await sync(device);
    const refusedBefore = await refusals(device);
    const { faults, ...step } = await takeStep(device, page, choose, buttons);
    await sync(device);
    const refused = (await refusals(device)).slice(refusedBefore.length);
    return { ...step, fault: [...faults, ...refused][0] };
  }

  /** Returns the status of an open repair that the main button leads no further. */
  async function deadEnd(page: string, repairId: string): Promise<string | undefined> {
    const { owner } = staff;
    const screen = await Screen.open(owner, page);
    const leadsOn = screen.buttons.some((name) => mainButton.test(name));
    await screen.close();
    const status = (await owner.load(caseDetailProvider(repairId)))?.summary.status;
    return leadsOn || !status || isClosedStatus(status) ? undefined : `It ends as ${status}`;
  }

  return { live, repeat, random };
}

function sync(device: Container): Promise<void> {
  return device.read(syncEngineProvider).sync();
}

async function refusals(device: Container): Promise<string[]> {
  const refused = sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`;
  const operations = await device.read(appDatabaseProvider).all(refused, outboxOps);
  return operations.map(({ entity, op, errorCode }) => `The server refuses ${entity} ${op}: ${errorCode}`);
}
