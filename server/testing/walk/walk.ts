import { isClosedStatus } from '#core/codes/cases.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { Container } from '#core/providers/index.ts';
import { troubledStates } from '#core/sync/outbox.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { caseDetailProvider } from '#features/cases/data/detail/case-detail.ts';
import { Random } from '../../sample/random.ts';
import type { Beginning } from './beginnings.ts';
import { Curiosity } from './curiosity.ts';
import { openShop, type Role, roles } from './staff.ts';
import { takeStep } from './take-step.ts';

/** The button that leads a repair on. */
const mainButton = /^case-next$/;
/** No repair needs more presses of it, whatever has happened to it before. */
const MOST_PRESSES = 12;

/**
 * A shop whose members do one thing after another with what was begun there.
 *
 *     const walk = await openWalk(seed);
 *     await walk.live(repairOf('Écran'), 5); // five things, then the main button until the repair is closed
 */
export async function openWalk(seed: number) {
  const staff = await openShop();
  const random = new Random(seed);
  const curiosity = new Curiosity(random);

  /** Throws with all that was done before if something goes wrong. */
  async function live(begin: Beginning, steps: number): Promise<void> {
    const { owner } = staff;
    const { pages, repairId } = await owner.read(syncWriterProvider).transaction(begin);
    await sync(owner);
    const done: string[] = [];

    /** Resolves to false if there was nothing to press. */
    async function goOn(role: Role, page: string, buttons?: RegExp): Promise<boolean> {
      const device = staff[role];
      await sync(device);
      const refusedBefore = await refusals(device);
      const { choices, faults } = await takeStep(device, page, curiosity, buttons);
      await sync(device);
      const refused = (await refusals(device)).slice(refusedBefore.length);
      if (choices.length > 0) done.push(`${role}: ${choices.join(' > ')}`);
      const wrong = [...faults, ...refused];
      if (wrong.length > 0) throw new Error([...done, ...wrong].join('\n'));
      return choices.length > 0;
    }

    for (let step = 0; step < steps; step++) await goOn(random.pick(roles), random.pick(pages));
    if (!repairId) return;
    for (let press = 0; press < MOST_PRESSES; press++) {
      if (!(await goOn('owner', pages[0]!, mainButton))) break;
    }
    const status = (await owner.load(caseDetailProvider(repairId)))?.summary.status;
    if (status && !isClosedStatus(status)) throw new Error([...done, `It ends as ${status}`].join('\n'));
  }

  return { live, curiosity };
}

function sync(device: Container): Promise<void> {
  return device.read(syncEngineProvider).sync();
}

async function refusals(device: Container): Promise<string[]> {
  const refused = sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`;
  const operations = await device.read(appDatabaseProvider).all(refused, outboxOps);
  return operations.map(({ entity, op, errorCode }) => `The server refuses ${entity} ${op}: ${errorCode}`);
}
