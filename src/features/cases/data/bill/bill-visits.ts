import { isClosedStatus } from '#core/codes/cases.ts';
import type { PartialRow, Row } from '#core/db/table.ts';
import type { caseCycles } from '#core/db/tables/case-cycles.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';
import {
  type BilledPart,
  billOf,
  type Extras,
  explainTotal,
  type VisitTerms,
} from '#core/money/visit-bill.ts';
import { type Visit, visitsIn } from '#core/money/visits.ts';
import { billableAmount } from './case-bill.ts';

type Repair = Row<typeof cases>;
type Cycle = Row<typeof caseCycles>;
type Device = Row<typeof caseItems>;

/** A device with what its work and parts come to now. */
interface Priced extends Device {
  readonly price: { readonly total: number; readonly isOverrun: boolean };
  readonly usedParts: readonly BilledPart[];
}

type Amounts = Pick<Device, 'billableAmount' | 'taxRateBp' | 'taxAmount' | 'isOverrun'>;

interface Bill extends Extras {
  readonly total: number;
  /** By the ids of the devices. */
  readonly amounts: ReadonlyMap<string, Amounts>;
}

interface BilledVisit extends Bill {
  readonly terms: VisitTerms;
  readonly cycle: Cycle | undefined;
  /** What its row stores of the bill. */
  readonly values: PartialRow<typeof caseCycles>;
}

interface Content {
  readonly repair: Repair;
  readonly cycles: readonly Cycle[];
  readonly devices: readonly Priced[];
}

/**
 * Bills each visit of a repair by itself, by the terms of the day when it began. The bill of a visit that is over stays as it
 * is, whatever the shop changes later. The present visit comes last.
 */
export function billVisits(content: Content, usual: VisitTerms): BilledVisit[] {
  const { repair } = content;
  return visitsIn(content, usual).map((visit) => {
    const { cycle, terms } = visit;
    const isPresent = visit.number === repair.currentCycle;
    const isFree = isPresent && repair.status === 'cancelled';
    const bill = isFixed(visit)
      ? billAsStored(visit)
      : billAnew(visit, isFree ? undefined : (repair.billingMode ?? 'agreed'));
    const values = { billedTotal: bill.total, ...(isPresent && endOf(repair, visit, bill)) };
    return { ...bill, terms, cycle, values };
  });
}

/**
 * Whether the bill does not change any more. For older visits only the amounts tell: if all are 0, the server has not worked them
 * out yet.
 */
function isFixed({ cycle, extras, devices }: Visit<Cycle, Priced>): boolean {
  if (!cycle || cycle.closedAt === null) return false;
  const isWorkedOut = cycle.billedTotal !== 0 || devices.some((device) => device.billableAmount !== 0);
  return extras !== undefined || isWorkedOut;
}

function billAnew({ devices, terms, besides }: Visit<Cycle, Priced>, mode: string | undefined): Bill {
  const priced = devices.map((device) => ({
    id: device.id,
    isOverrun: device.price.isOverrun,
    amount: mode === undefined ? 0 : billableAmount(device, device.price.total, mode),
    taxRateBp: device.taxRateBp ?? (terms.taxEnabled ? terms.defaultTaxRate : 0),
  }));
  const { taxes, ...bill } = billOf(priced, besides, terms);
  const amounts = priced.map(({ id, amount, ...others }, index): [string, Amounts] => [
    id,
    { ...others, billableAmount: amount, taxAmount: taxes[index]! },
  ]);
  return { ...bill, amounts: new Map(amounts) };
}

function billAsStored({ cycle, devices, terms, besides, extras }: Visit<Cycle, Priced>): Bill {
  const total = cycle!.billedTotal;
  const { fees, discount, rounding } = extras ?? explainTotal(total, devices, besides, terms);
  const amounts = new Map(devices.map((device) => [device.id, storedAmounts(device)]));
  return { total, fees, discount, rounding, amounts };
}

export function storedAmounts({ billableAmount, taxRateBp, taxAmount, isOverrun }: Amounts): Amounts {
  return { billableAmount, taxRateBp, taxAmount, isOverrun };
}

/** The terms of the present visit. Once it is over, also its end and what fixes its bill. */
function endOf(
  repair: Repair,
  { cycle, devices, terms, extras, feeLines }: Visit<Cycle, Priced>,
  { fees, discount, rounding }: Bill,
): PartialRow<typeof caseCycles> {
  if (!isClosedStatus(repair.status)) return { bill: cycle?.bill ?? JSON.stringify({ terms }) };
  const { closedAt, outcome, technicianId } = repair;
  const parts = devices.flatMap(({ usedParts }) => usedParts);
  return {
    ...(!extras && {
      bill: JSON.stringify({ terms, extras: { fees, discount, rounding, feeLines, parts } }),
    }),
    ...(cycle?.closedAt === null && { closedAt, outcome, technicianId }),
  };
}
