import { type IdCheckType, isGivenUp } from '#core/codes/cases.ts';
import type { Text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { wrongAmount } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { Signature } from '#core/ui/signature/signature.ts';
import type { BilledCase } from '../../../data/bill/case-content.ts';
import { caseFigures } from '../../../data/bill/case-figures.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import type { FunctionalChecks } from '../../../data/device/functional-checks.ts';
import * as texts from './texts.ts';

export interface HandOverForm {
  /** The ids of the devices that were ticked as handed over. */
  readonly handedOver: readonly string[];
  /** One for each device that goes back unrepaired. Empty if the price was not refused. */
  readonly fees: readonly DiagnosisFee[];
  /** Functional checks made in front of the customer, by the device's id. */
  readonly checks: Readonly<Record<string, FunctionalChecks>>;
  /** The unpaid amount to which a member has agreed. */
  readonly agreedDebt: number;
  readonly idType: IdCheckType | undefined;
  readonly lastFour: string;
  readonly signature: Signature;
}

interface DiagnosisFee {
  /** The device's id. */
  readonly id: string;
  readonly stored: number;
  readonly amount: TypedNumber;
}

export function beginHandOver(devices: readonly CaseDevice[], isUnrepaired: boolean): HandOverForm {
  const givenUp = isUnrepaired ? devices.filter(({ decision }) => isGivenUp(decision)) : [];
  return {
    handedOver: [],
    checks: {},
    agreedDebt: 0,
    idType: undefined,
    lastFour: '',
    signature: [],
    fees: givenUp.map(({ id, diagnosisFee: stored }) => ({ id, stored, amount: stored })),
  };
}

/**
 * The diagnosis fees that somebody has typed, by the device's id. The others stay as they are stored: a colleague may have taken one
 * that this device has not heard of.
 */
export function feesOf({ fees }: Pick<HandOverForm, 'fees'>): ReadonlyMap<string, number> {
  const typed = new Map<string, number>();
  for (const { id, stored, amount } of fees) {
    const fee = numberIn(amount) ?? stored;
    if (fee !== stored) typed.set(id, fee);
  }
  return typed;
}

/**
 * The total of the repair with the typed diagnosis fees, and what remains to be paid. The server calculates the same.
 */
export function amountsDue({ content, terms }: BilledCase, fees: ReadonlyMap<string, number>) {
  const devices = content.devices.map((device) => ({
    ...device,
    diagnosisFee: fees.get(device.id) ?? device.diagnosisFee,
  }));
  const { billedTotal: billed } = caseFigures({ ...content, devices }, terms).total;
  const { paidTotal: paid } = content.repair;
  return { billed, paid, remaining: billed - paid };
}

interface Rules {
  readonly deviceIds: readonly string[];
  readonly remaining: number;
  readonly isIdRequired: boolean;
  readonly isSignatureRequired: boolean;
}

/** Devices can reach this one later than their repair. Until then there is none to tick. */
export function noDevices({ length }: readonly unknown[]): Text | undefined {
  return length === 0 ? texts.devicesOnTheirWay : undefined;
}

export function checkHandOver(form: HandOverForm, rules: Rules): Problems<HandOverForm> {
  const { handedOver, fees, agreedDebt, idType, lastFour, signature } = form;
  const isIdChecked = rules.isIdRequired || idType !== undefined || lastFour.trim() !== '';
  const areAllTicked = rules.deviceIds.every((id) => handedOver.includes(id));
  return {
    handedOver: areAllTicked ? noDevices(rules.deviceIds) : texts.devicesMissing,
    fees: fees.map(({ amount }) => ({ amount: wrongAmount(amount, { mayBeZero: true, centimes: true }) })),
    agreedDebt: rules.remaining > agreedDebt ? texts.balanceOpen : undefined,
    idType: isIdChecked && !idType ? texts.idTypeMissing : undefined,
    lastFour: isIdChecked && !/^[A-Za-z0-9]{4}$/.test(lastFour.trim()) ? texts.notFour : undefined,
    signature: rules.isSignatureRequired && signature.length === 0 ? texts.signatureMissing : undefined,
  };
}
