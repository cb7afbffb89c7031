import { sumOf } from '#core/data/group-by.ts';
import type { Row } from '#core/db/table.ts';
import type { caseCycles } from '#core/db/tables/case-cycles.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';
import { type CaseFeeLine, readFeeLines } from './case-fees.ts';
import { type Besides, priceOf, readVisitBill, type VisitBill, type VisitTerms } from './visit-bill.ts';

type RepairRow = Pick<
  Row<typeof cases>,
  | 'status'
  | 'currentCycle'
  | 'taxEnabled'
  | 'pricesIncludeTax'
  | 'extraFeeLines'
  | 'extraFees'
  | 'storageFee'
  | 'discountAmount'
  | 'discountPercentBp'
>;
type CycleRow = Pick<Row<typeof caseCycles>, 'number' | 'billedTotal' | 'bill'>;
type DeviceRow = Pick<Row<typeof caseItems>, 'cycle' | 'decision' | 'billableAmount' | 'taxAmount'>;

/** A visit of a repair, with what its bill consists of. */
export interface Visit<Cycle, Device> extends VisitBill {
  readonly number: number;
  readonly cycle: Cycle | undefined;
  readonly devices: readonly Device[];
  /** Empty if nothing was repaired: then no fees are due. */
  readonly feeLines: readonly CaseFeeLine[];
  readonly besides: Besides;
}

/**
 * Divides what is stored of a repair among its visits, the present one last. `usual` are the shop's terms of today, for visits
 * that have none of their own.
 */
export function visitsIn<Cycle extends CycleRow, Device extends DeviceRow>(
  {
    repair,
    cycles,
    devices,
  }: {
    readonly repair: RepairRow;
    readonly cycles: readonly Cycle[];
    readonly devices: readonly Device[];
  },
  usual: VisitTerms,
): Visit<Cycle, Device>[] {
  const { currentCycle } = repair;
  const known = [...cycles, ...devices.map(({ cycle: number }) => ({ number }))].map(({ number }) => number);
  const earlier = [...new Set(known)].filter((number) => number < currentCycle).sort((a, b) => a - b);
  const left = feesInRow(repair);
  return [...earlier, currentCycle].map((number) => {
    const cycle = cycles.find((one) => one.number === number);
    const own = devices.filter((device) => device.cycle === number);
    const { terms = termsOf(repair, usual), extras } = readVisitBill(cycle?.bill) ?? {};
    const isPresent = number === currentCycle;
    const isRepaired = own.some(({ decision }) => decision === 'accepted');
    const isDue = isRepaired && !(isPresent && repair.status === 'cancelled');
    const rest = (cycle?.billedTotal ?? 0) - priceOf(own, terms);
    const count = isPresent ? left.length : countFor(rest, left);
    const feeLines = extras?.feeLines ?? (isDue ? left.splice(0, count) : []);
    const besides = {
      fees: sumOf(feeLines, ({ amount }) => amount),
      discountAmount: isPresent ? repair.discountAmount : 0,
      discountPercentBp: isPresent ? repair.discountPercentBp : null,
    };
    return { number, cycle, devices: own, terms, extras, feeLines, besides };
  });
}

/** Older repairs only kept whether they are taxed. */
function termsOf({ taxEnabled, pricesIncludeTax }: RepairRow, usual: VisitTerms): VisitTerms {
  const { defaultTaxRate, roundTotalTo } = usual;
  return {
    taxEnabled: taxEnabled ?? usual.taxEnabled,
    pricesIncludeTax: pricesIncludeTax ?? usual.pricesIncludeTax,
    defaultTaxRate,
    roundTotalTo,
  };
}

/** The fees in the row of a repair. They are those of its present visit. */
function feesInRow({ extraFeeLines, extraFees, storageFee }: RepairRow): CaseFeeLine[] {
  const unnamed = { id: '', type: 'other', label: '' } as const;
  const lines = readFeeLines(extraFeeLines);
  const isWhole = sumOf(lines, ({ amount }) => amount) === extraFees;
  return [
    { ...unnamed, amount: storageFee },
    ...(isWhole ? lines : [{ ...unnamed, amount: extraFees }]),
  ].filter(({ amount }) => amount !== 0);
}

/**
 * How many fees an earlier visit has had that did not keep them. Only older repairs have such visits, and all fees in their row:
 * as many, in order, as explain the visit's total best.
 */
function countFor(rest: number, fees: readonly CaseFeeLine[]): number {
  const sums = [0, ...fees.map((_, index) => sumOf(fees.slice(0, index + 1), ({ amount }) => amount))];
  const misses = sums.map((sum) => Math.abs(rest - sum));
  return misses.indexOf(Math.min(...misses));
}
