/*
 * Builds one repair with two devices and shows it at three stages. `someDetails` takes the first
 * row of `someCases`, overrides what the pages depend on, and spreads the result into each stage,
 * which then states just its differences. The stages share nested objects such as the history and
 * the set of item ids, so changing one in place would show in the others.
 */
import { DAY } from '#core/time/durations.ts';
import type { CaseDetail } from '../data/detail/case-detail.ts';
import type { CaseDevice } from '../data/detail/case-device.ts';
import { someCases } from './some-cases.ts';

/**
 * Also the base of `laptop`, so a field added here shows up on both devices.
 */
const device: CaseDevice = {
  id: 'phone',
  itemIndex: 1,
  labelCode: 'MNT-001200-1',
  cycle: 1,
  reopenedFromItemId: null,
  wasCancelled: false,
  deviceCategoryId: 'phone',
  brand: 'Samsung',
  model: 'Galaxy A54',
  color: 'Noir',
  serialImei: '356789012345678',
  accessories: ['charger'],
  condition: ['scratches'],
  conditionNote: null,
  reportedProblem: 'Écran fissuré après une chute, le tactile ne répond plus en haut à gauche.',
  reportedProblemIds: [],
  diagnosis: null,
  proposedRepair: null,
  decision: 'pending',
  notRepairableReason: null,
  laborFree: false,
  laborPrice: 0,
  proposedPrice: null,
  agreedPrice: null,
  diagnosisFee: 0,
  returnedAt: null,
  warrantyUntil: null,
  checksIntake: { touch: 'fail', display: 'fail', wifi: 'ok', battery: 'not_tested' },
  checksHandover: undefined,
};

/**
 * Whatever is not overridden stays as on the phone, such as the colour, serial number and
 * accessories. `checksIntake` is set to `undefined` on purpose of the spread, which would
 * otherwise bring the phone's checks along.
 */
const laptop: CaseDevice = {
  ...device,
  id: 'laptop',
  itemIndex: 2,
  labelCode: 'MNT-001200-2',
  deviceCategoryId: 'laptop',

  brand: 'Apple',
  model: 'MacBook Air M1',
  reportedProblem: 'لا يشتغل منذ سقوط الماء على لوحة المفاتيح',
  checksIntake: undefined,
};

/**
 * Spread over a device once it has been inspected. It leaves `decision` alone, so the phone stays
 * `pending` until a stage sets another one.
 */
const diagnosed = {
  diagnosis: 'Dalle et vitre cassées, châssis droit',
  proposedRepair: "Remplacement de l'écran complet",
  laborPrice: 250_000,
  proposedPrice: 1_450_000,
};

/** Repairs of a made-up shop with all that their pages show, for the gallery. */
export function someDetails(now: number): Record<'taken in' | 'inspected' | 'delivered', CaseDetail> {
  // Asking for one row gives exactly one, which the cast tells the compiler. Row 0 is urgent and
  // in its second cycle, hence the overrides below.
  const [summary] = someCases(1, now) as [CaseDetail['summary']];
  const detail: CaseDetail = {
    summary: {
      ...summary,
      reference: 'MNT-001200',
      status: 'pending',
      currentCycle: 1,
      itemCount: 2,
      receivedAt: now - 6 * DAY,
    },
    devices: [device, laptop],
    history: [],
    intakeNotes: null,
    legacyReference: null,
    feeLines: [],
    isPaid: false,
    itemIdsWithParts: new Set(),
    isCustomerBlacklisted: false,
    blacklistReason: null,
    createdOffline: true,
    branchName: 'Bab Ezzouar',
    warrantyUntil: null,
  };
  const oxidised = 'Carte mère oxydée, aucune pièce disponible';
  // The calendar day in UTC, as YYYY-MM-DD. In the delivered stage the phone's warranty runs for
  // 90 more days and the laptop's ended two days ago.
  const day = (offset: number) => new Date(now + offset * DAY).toISOString().slice(0, 10);
  // A `summary` given here replaces the whole one, so each stage spreads `detail.summary` first.
  return {
    'taken in': {
      ...detail,
      summary: { ...detail.summary, promisedAt: now - 3 * DAY, technicianName: null },
    },
    inspected: {
      ...detail,
      summary: { ...detail.summary, status: 'inspected', priority: 'normal', promisedAt: now + 2 * DAY },
      devices: [
        { ...device, ...diagnosed },
        { ...laptop, diagnosis: 'Oxydation', decision: 'not_repairable', notRepairableReason: oxidised },
      ],
      isCustomerBlacklisted: true,
      blacklistReason: 'A refusé de payer deux réparations',
    },
    delivered: {
      ...detail,
      summary: { ...detail.summary, status: 'delivered', closedAt: now - DAY },
      devices: [
        { ...device, ...diagnosed, decision: 'accepted', agreedPrice: 1_400_000, warrantyUntil: day(90) },
        { ...laptop, ...diagnosed, decision: 'accepted', warrantyUntil: day(-2) },
      ],
      createdOffline: false,
    },
  };
}
