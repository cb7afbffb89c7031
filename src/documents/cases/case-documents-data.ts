import { isGivenUp } from '#core/codes/cases.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';
import type { BookedMoney } from '#core/money/booked-money.ts';
import type { Currency } from '#core/money/currency.ts';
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
  | 'discountAmount'
  | 'discountPercentBp'
  | 'billedTotal'
  | 'paidTotal'
  | 'balance'
  | 'invoiceNumber'
  | 'printCounts';

/** All that the documents of a repair say. They are functions of this and of nothing else. */
export interface CaseDocumentsData extends Pick<Repair, RepairFields> {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  /** When it is printed. */
  readonly now: number;
  readonly currency: Currency;
  readonly taxEnabled: boolean;
  readonly pricesIncludeTax: boolean;
  readonly customerName: string;
  readonly customerPhone: string;
  readonly technicianName: string | null;
  /** The first one first. There is always one. */
  readonly cycles: readonly DocumentedCycle[];
  /** Of all cycles, the first cycle first. */
  readonly devices: readonly DocumentedDevice[];
  /** What the customer pays besides the work on the devices, the first fee first. */
  readonly fees: readonly number[];
  /** The step that totals are rounded to, in centimes. */
  readonly roundTotalTo: number;
  /** All that was paid or went back, the first first. Of a payment for several repairs, its share. */
  readonly payments: readonly DocumentedPayment[];
  /** Counts how often prices were offered anew in this cycle. */
  readonly quoteVersion: number;
  /** Where the customer follows the repair. */
  readonly trackingLink: string | undefined;
}

/** One stay of the devices in the shop. Each reopening begins another. */
export interface DocumentedCycle {
  readonly number: number;
  readonly openedAt: number;
  readonly openedByName: string | null;
  /** Absent while the devices are in the shop. */
  readonly closedAt: number | null;
  /** What it added to the bill, once another has followed. */
  readonly billedTotal: number;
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
  /** What was tried and how it went, by code. */
  readonly checksIntake: JsonObject;
  readonly checksHandover: JsonObject;
  /** What the customer pays for the work; nothing where it is free. */
  readonly laborPrice: number;
  readonly parts: readonly DocumentedPart[];
  readonly taxRateBp: number;
  /** The price that was offered last; absent while there is none. */
  readonly offer: { readonly amount: number; readonly laborPrice: number } | undefined;
}

/** Planned for a device, or in it. */
interface DocumentedPart {
  readonly name: string;
  readonly qty: number;
  readonly amount: number;
  readonly isUsed: boolean;
}

export interface DocumentedPayment extends BookedMoney {
  /** Empty for what another branch took, of which this device only knows the sum. */
  readonly number: string;
  readonly receivedAt: number;
  readonly method: PaymentMethod | null;
  readonly isReversed: boolean;
  readonly stampDutyAmount: number;
  readonly receivedByName: string | null;
}

/** Of a repair, with as much of its devices as is known. */
export interface DevicesOf<Known> {
  readonly devices: readonly Known[];
  readonly currentCycle: number;
}

/** The devices that the repair is about now. */
export function currentDevices<Known extends Pick<DocumentedDevice, 'cycle'>>({
  devices,
  currentCycle,
}: DevicesOf<Known>): Known[] {
  return devices.filter(({ cycle }) => cycle === currentCycle);
}

/** The devices that a price is offered for. */
export function quotedDevices<Known extends Pick<DocumentedDevice, 'cycle' | 'decision'>>(
  data: DevicesOf<Known>,
): Known[] {
  return currentDevices(data).filter(({ decision }) => !isGivenUp(decision));
}

/** The devices that the customer pays something for, in whatever cycle. */
export function billedDevices<Known extends Pick<DocumentedDevice, 'billableAmount'>>({
  devices,
}: Pick<DevicesOf<Known>, 'devices'>): Known[] {
  return devices.filter(({ billableAmount }) => billableAmount > 0);
}

/** Whether a device goes back with a note: it cost something, or came back and was repaired for nothing. */
export function isGoingBack({
  cycle,
  decision,
  billableAmount,
}: Pick<DocumentedDevice, 'cycle' | 'decision' | 'billableAmount'>): boolean {
  return billableAmount > 0 || (cycle > 1 && decision === 'accepted');
}

/** What is done on a device, or else what is wrong with it. */
export function workOn({ proposedRepair, diagnosis, reportedProblem }: DocumentedDevice): string | undefined {
  return [proposedRepair, diagnosis, reportedProblem].find((words) => words?.trim()) ?? undefined;
}

/** What has a receipt: money that came in or went back, not a loss, and nothing that was taken back. */
export function receiptedPayments<
  Known extends Pick<DocumentedPayment, 'type' | 'isReversed' | 'number' | 'amount'>,
>(payments: readonly Known[]): Known[] {
  return payments.filter(
    ({ type, isReversed, number }) => type !== 'write_off' && type !== 'reversal' && !isReversed && number,
  );
}
