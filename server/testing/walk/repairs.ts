import { newId } from '#core/data/new-id.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { dayOf } from '#core/time/day.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { readCurrentDevices } from '#features/cases/data/workflow/current-devices.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { casePath } from '#features/cases/paths.ts';
import { addCaseParts } from '#features/parts/data/repair/add-case-parts.ts';
import type { Random } from '../../sample/random.ts';
import { type Beginning, phoneOf } from './beginnings.ts';

/** What becomes of a device once its customer was asked. */
const answers = ['accepted', 'free', 'refused', 'lost'] as const;
const findings = [...answers, 'unpriced', 'unseen'] as const;
type Finding = (typeof findings)[number];

const work = ['in_progress', 'completed', 'ready_for_pickup'] as const;

/** The steps from the customer's yes to where the work stands. */
const stepsTo = {
  quote_accepted: [],
  waiting_parts: ['waiting_parts'],
  in_progress: work.slice(0, 1),
  completed: work.slice(0, 2),
  ready_for_pickup: work,
} as const;
const stages = Object.keys(stepsTo) as (keyof typeof stepsTo)[];

/** How a repair stands before anybody presses anything. */
export interface Situation {
  readonly devices: readonly Finding[];
  readonly deposit?: number | undefined;
  /** One that was added to the first device. */
  readonly part?: 'planned' | 'used' | undefined;
  /** Whether there was a visit before, and what was promised for this one. */
  readonly comesBack?: 'under warranty' | 'to be paid' | undefined;
  /** Where the work stands if the customer has said yes to something. Undefined if nobody has asked them. */
  readonly answered?: keyof typeof stepsTo | undefined;
}

export const newRepair = (random: Random): Situation => ({
  devices: new Array<Finding>(random.between(1, 3)).fill('unseen'),
});

export function someRepair(random: Random): Situation {
  const answered = random.pick([...stages, undefined]);
  return {
    devices: Array.from({ length: random.between(1, 3) }, () => random.pick(answered ? answers : findings)),
    deposit: random.pick([50_000, undefined]),
    part: random.pick(['planned', 'used', undefined]),
    comesBack: random.pick(['under warranty', 'to be paid', undefined, undefined]),
    answered,
  };
}

/** Brings a repair there by the functions that the screens call. */
export const repairIn =
  ({ devices, deposit, part, comesBack, answered }: Situation): Beginning =>
  async (tx) => {
    const caseId = newId();
    const intake = {
      id: caseId,
      customer: { name: 'Amel', phone: phoneOf(caseId) },
      devices: devices.map(() => ({ problem: 'Écran' })),
      priority: 'normal',
      deposit: deposit ? ({ amount: deposit, method: 'cash' } as const) : undefined,
    } as const;
    await saveIntake(tx, intake, { currency: 'DZD', isOffline: false });
    if (comesBack) await comeBack(tx, caseId, comesBack === 'under warranty');
    if (part) await addPart(tx, caseId, part);
    await diagnose(tx, caseId, devices);
    if (answered && (await answer(tx, caseId, devices)) === 'quote_accepted')
      for (const to of stepsTo[answered]) await moveCaseStatus(tx, { caseId, to });
    return { pages: [casePath(caseId)], repairId: caseId };
  };

async function devicesOf(tx: SyncTransaction, caseId: string) {
  return readCurrentDevices(tx, (await readRow(tx, cases, tx.actor.tenantId, caseId))!);
}

async function comeBack(tx: SyncTransaction, caseId: string, laborFree: boolean): Promise<void> {
  const devices = await devicesOf(tx, caseId);
  const accepted = devices.map(() => 'accepted' as const);
  await diagnose(tx, caseId, accepted);
  await answer(tx, caseId, accepted);
  for (const to of work) await moveCaseStatus(tx, { caseId, to });
  const today = dayOf(tx.now);
  await handOverCase(tx, { caseId, leavesDebt: true, today });
  const itemIds = devices.map(({ id }) => id);
  const because = { reason: 'same_problem', isOutOfWarrantyConfirmed: true } as const;
  await reopenCase(tx, { caseId, itemIds, ...because, laborFree, today });
}

async function addPart(tx: SyncTransaction, caseId: string, state: 'planned' | 'used'): Promise<void> {
  const part = await tx.first(sql`SELECT id FROM ${parts} WHERE sku = 'E'`, pick(parts, 'id'));
  const [device] = await devicesOf(tx, caseId);
  const added = [{ partId: part!.id, qty: 1 }];
  await addCaseParts(tx, { caseId, caseItemId: device!.id, parts: added, state });
}

async function diagnose(tx: SyncTransaction, caseId: string, found: readonly Finding[]): Promise<void> {
  const prices: Partial<Record<Finding, number>> = { accepted: 100_000, refused: 100_000, free: 0 };
  const entries = (await devicesOf(tx, caseId)).flatMap(({ id: itemId }, place) => {
    const finding = found[place]!;
    if (finding === 'unseen') return [];
    const notRepairable = finding === 'lost';
    return {
      itemId,
      diagnosis: 'Oxydé',
      proposedRepair: '',
      laborPrice: null,
      proposedPrice: prices[finding] ?? null,
      notRepairable,
      notRepairableReason: notRepairable ? 'Carte mère' : '',
    };
  });
  await saveDiagnosis(tx, { caseId, entries, canSetPrice: true });
}

async function answer(tx: SyncTransaction, caseId: string, found: readonly Finding[]) {
  const entries = (await devicesOf(tx, caseId)).flatMap(({ id: itemId }, place) =>
    found[place] === 'lost' ? [] : { itemId, isAccepted: found[place] !== 'refused' },
  );
  return recordCustomerDecision(tx, { caseId, entries });
}
