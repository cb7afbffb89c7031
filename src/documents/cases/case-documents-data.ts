import { isGivenUp } from '#core/codes/cases.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';
import type { BookedMoney } from '#core/money/booked-money.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Besides, VisitBill, VisitTerms } from '#core/money/visit-bill.ts';
import type { Zone } from '#core/time/zone.ts';
import type { DocumentShop } from '../shared-blocks.ts';

type Repair = Row<typeof cases>;
type Device = Row<typeof caseItems>;

type RepairFields =
  | 'id'
  | 'tenantId'
  | 'reference'
  | 'currentCycle'
  | 'priority'
  | 'promisedAt'
  | 'intakeNotes'
  | 'createdOffline'
  | 'estimatedPrice'
  | 'billedTotal'
  | 'paidTotal'
  | 'balance'
  | 'invoiceNumber'
  | 'printCounts';

/** Everything that documents need to know about a repair. */
export interface CaseDocumentsData extends Pick<Repair, RepairFields> {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  /** The time of printing. */
  readonly now: number;
  readonly currency: Currency;
  readonly customerName: string;
  readonly customerPhone: string;
  readonly technicianName: string | null;
  /** In order. There is always at least one. */
  readonly cycles: readonly DocumentedCycle[];
  /** The devices of all cycles, in order. */
  readonly devices: readonly DocumentedDevice[];
  /** All payments and refunds, in order. For a payment that covers several repairs, only the share of this one. */
  readonly payments: readonly DocumentedPayment[];
  /** What this cycle will cost besides the offered prices, also while nobody has accepted them. */
  readonly besidesOffer: Besides;
  /** How often the prices of this cycle were changed after the first offer. */
  readonly quoteVersion: number;
  /** The link with which the customer follows the repair. */
  readonly trackingLink: string | undefined;
}

/** One visit of the devices to the shop. Reopening a repair begins a new cycle. */
export interface DocumentedCycle {
  readonly number: number;
  readonly openedAt: number;
  readonly openedByName: string | null;
  /** Null while the devices are in the shop. */
  readonly closedAt: number | null;
  /** The server has not confirmed its end. Until then its bill can change, and has no number. */
  readonly isUnheard?: boolean;
  /** What this cycle added to the bill. Only set once another cycle has followed. */
  readonly billedTotal: number;
  readonly terms: VisitTerms;
  readonly besides: Besides;
  /** Undefined until the cycle is over, and for older ones. */
  readonly extras?: VisitBill['extras'];
  readonly invoicedTo?: VisitBill['invoicedTo'];
}

type DeviceFields =
  | 'id'
  | 'cycle'
  | 'itemIndex'
  | 'serialImei'
  | 'conditionNote'
  | 'reportedProblem'
  | 'diagnosis'
  | 'proposedRepair'
  | 'decision'
  | 'decisionAt'
  | 'extraFees'
  | 'discountAmount'
  | 'billableAmount'
  | 'taxAmount'
  | 'warrantyDays'
  | 'warrantyUntil'
  | 'reopenedFromItemId';

export interface DocumentedDevice extends Pick<Device, DeviceFields> {
  /** `Samsung A52 · Noir` */
  readonly label: string;
  readonly accessories: readonly string[];
  readonly condition: readonly string[];
  /** The result of each test at the intake, by code. */
  readonly checksIntake: JsonObject;
  readonly checksHandover: JsonObject;
  /** The price of the labour. 0 if it is free. */
  readonly laborPrice: number;
  readonly parts: readonly DocumentedPart[];
  readonly taxRateBp: number;
  /** The last price that was offered. Undefined if there is none yet. */
  readonly offer: { readonly amount: number; readonly laborPrice: number } | undefined;
  /** All prices that were offered, the newest first. */
  readonly offers: readonly { readonly at: number; readonly amount: number }[];
}

/** A part that is planned for a device, or built in. */
interface DocumentedPart {
  readonly name: string;
  readonly qty: number;
  readonly amount: number;
  readonly isUsed: boolean;
}

export interface DocumentedPayment extends BookedMoney {
  /** The whole payment, if it covers more than this repair. */
  readonly wholeAmount?: number;
  /** The parts that the repair has released since, because it was cancelled or cost less. */
  readonly givenBack?: readonly { readonly at: number; readonly amount: number }[];
  /** Empty for payments in another branch, of which this device only knows the total. */
  readonly number: string;
  readonly receivedAt: number;
  readonly method: PaymentMethod | null;
  readonly isReversed: boolean;
  readonly stampDutyAmount: number;
  readonly receivedByName: string | null;
}

/** A repair with those fields of its devices that the caller has. */
export interface DevicesOf<Known> {
  readonly devices: readonly Known[];
  readonly currentCycle: number;
}

export function currentDevices<Known extends Pick<DocumentedDevice, 'cycle'>>({
  devices,
  currentCycle,
}: DevicesOf<Known>): Known[] {
  return devices.filter(({ cycle }) => cycle === currentCycle);
}

/** The devices of the current cycle that can get a price, without those that will not be repaired. */
export function quotedDevices<Known extends Pick<DocumentedDevice, 'cycle' | 'decision'>>(
  data: DevicesOf<Known>,
): Known[] {
  return currentDevices(data).filter(({ decision }) => !isGivenUp(decision));
}

/** All devices that cost something, in any cycle. */
export function billedDevices<Known extends Pick<DocumentedDevice, 'billableAmount'>>({
  devices,
}: Pick<DevicesOf<Known>, 'devices'>): Known[] {
  return devices.filter(({ billableAmount }) => billableAmount > 0);
}

/** Whether a device is on the delivery note: it cost something, or it came back and was repaired for free. */
export function isGoingBack({
  cycle,
  decision,
  billableAmount,
}: Pick<DocumentedDevice, 'cycle' | 'decision' | 'billableAmount'>): boolean {
  return billableAmount > 0 || (cycle > 1 && decision === 'accepted');
}

/** The repair of a device, or else its diagnosis or the reported problem. */
export function workOn({ proposedRepair, diagnosis, reportedProblem }: DocumentedDevice): string | undefined {
  return [proposedRepair, diagnosis, reportedProblem].find((words) => words?.trim()) ?? undefined;
}

/** The payments and refunds that get a receipt. Reversed payments and written-off debts do not. */
export function receiptedPayments<
  Known extends Pick<DocumentedPayment, 'type' | 'isReversed' | 'number' | 'amount'>,
>(payments: readonly Known[]): Known[] {
  return payments.filter(
    ({ type, isReversed, number }) => type !== 'write_off' && type !== 'reversal' && !isReversed && number,
  );
}
