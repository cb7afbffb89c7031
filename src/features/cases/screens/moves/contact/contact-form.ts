import type { CaseStatus } from '#core/codes/cases.ts';
import { type ContactChannel, type ContactOutcome, reachedOutcomes } from '#core/codes/contacts.ts';
import { devicePrice } from '#core/money/device-price.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { addDays, type Day, dayOf, instantAt } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { wrongAmount } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { SentMessage } from '#features/messages/data/index.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import type { CaseMoves } from '../../../data/workflow/case-moves.ts';
import type { CaseContact } from '../../../data/workflow/record-contact.ts';
import { type DecisionEntry, statusAfterAnswers } from '../../../data/workflow/record-decision.ts';
import {
  callbackMissing,
  contactRequired,
  decisionMissing,
  noPriceYet,
  wrongNumberTellsNobody,
} from './texts.ts';

/**
 * Why the dialog was opened: `log` only notes a contact, `decision` also asks for the answers to prices, and `ready`
 * tells the customer to collect their device.
 */
export type ContactMode = 'log' | 'decision' | 'ready';

export interface ContactForm {
  readonly channel: ContactChannel | undefined;
  readonly outcome: ContactOutcome | undefined;
  readonly callbackDay: Day | undefined;
  readonly callbackTime: string | undefined;
  readonly note: string;
  /** The message that was just sent to the customer, if there was one. */
  readonly message: SentMessage | undefined;
  readonly answers: readonly DeviceAnswer[];
}

/** The customer's answer to the price of one device. */
export interface DeviceAnswer {
  /** The device's id. */
  readonly id: string;
  readonly isAccepted: boolean | undefined;
  /** The price that they said it to. */
  readonly heard?: number | null;
  /** Another one, that they agreed on. */
  readonly price: TypedNumber;
}

/** The form as it opens. If the customer has just been sent a message, that already counts as the contact. */
export function emptyContact(asked: readonly CaseDevice[], message?: SentMessage): ContactForm {
  return {
    message,
    channel: message?.channel,
    outcome: message && 'reached',
    callbackDay: undefined,
    callbackTime: undefined,
    note: '',
    answers: asked.map((device) => ({ id: device.id, isAccepted: answerTo(device), price: undefined })),
  };
}

/** The answer that the customer has given already. */
function answerTo({ decision }: CaseDevice): boolean | undefined {
  return decision === 'accepted' || (decision === 'refused' ? false : undefined);
}

/** The price that the customer says yes or no to. Null as long as nobody has set one. */
export function priceToAnswer(device: CaseDevice): number | null {
  return device.decision === 'pending' ? device.proposedPrice : devicePrice(device);
}

/** The devices whose price the customer still has to answer. */
export function devicesToDecide(detail: CaseDetail): CaseDevice[] {
  return devicesOfCurrentCycle(detail).filter(({ decision }) => decision === 'pending');
}

type Reached = Pick<ContactForm, 'channel' | 'outcome'>;

/** Whoever comes to the shop is reached. */
export function reachedBy(channel: Reached['channel'], { channel: before, outcome }: Reached): Reached {
  if (channel === 'visit') return { channel, outcome: outcome ?? 'reached' };
  return { channel, outcome: before === 'visit' && outcome === 'reached' ? undefined : outcome };
}

/** An answer says by itself how the customer was reached: at the counter, unless somebody has called them. */
export function reachedWith(
  { channel = 'visit', outcome = 'reached', answers }: ContactForm,
  { id, isAccepted }: Pick<DeviceAnswer, 'id' | 'isAccepted'>,
): Reached {
  if (!reachedOutcomes.includes(outcome)) return { channel, outcome };
  const agrees = isAccepted || answers.some((answer) => answer.id !== id && answer.isAccepted);
  return { channel, outcome: agrees ? 'agreed' : 'refused' };
}

interface ContactRules {
  readonly mode: ContactMode;
  /** The shop requires that the customer was reached before a repair moves on. */
  readonly isRequired: boolean;
  /** The ids of devices that were not offered at any price yet. */
  readonly unpriced?: readonly string[];
}

export function checkContact(
  form: ContactForm,
  { mode, isRequired, unpriced = [] }: ContactRules,
): Problems<ContactForm> {
  const isCallback = form.outcome === 'call_back';
  return {
    ...checkReached(form, mode, isRequired),
    callbackDay: isCallback && !form.callbackDay ? callbackMissing : undefined,
    callbackTime: isCallback && !form.callbackTime ? callbackMissing : undefined,
    answers:
      mode === 'decision'
        ? form.answers.map((answer) => checkAnswer(answer, unpriced.includes(answer.id)))
        : [],
  };
}

function checkReached(
  { channel, outcome, note }: ContactForm,
  mode: ContactMode,
  isRequired: boolean,
): Problems<ContactForm> {
  // A contact that was only partly filled in could not be saved, and would be lost without notice.
  const isNeeded = mode === 'log' || isRequired || channel || outcome || note.trim();
  if (!channel || !outcome) {
    if (!isNeeded) return {};
    return { channel: channel ? undefined : fieldRequired, outcome: outcome ? undefined : fieldRequired };
  }
  const isReached = channel === 'visit' || reachedOutcomes.includes(outcome);
  const isEnough = mode === 'decision' ? isReached : mode === 'log' || outcome !== 'wrong_number';
  const notEnough = mode === 'decision' ? contactRequired : wrongNumberTellsNobody;
  return { outcome: isRequired && !isEnough ? notEnough : undefined };
}

function checkAnswer({ isAccepted, price }: DeviceAnswer, isUnpriced: boolean): Problems<DeviceAnswer> {
  if (!isAccepted) return { isAccepted: isAccepted === undefined ? decisionMissing : undefined };
  // A yes to a device without a price would make its repair free.
  return {
    price:
      isUnpriced && price === undefined
        ? noPriceYet
        : wrongAmount(price, { mayBeZero: true, centimes: true }),
  };
}

/** The day on which clocks show a time next: of a customer who says in the afternoon “call me at 10”, tomorrow. */
export function nextDayAt(time: string, now: number, zone?: Zone): Day {
  const today = dayOf(now, zone);
  return instantAt(today, time, zone) < now ? addDays(today, 1) : today;
}

/** The contact as it is saved. Undefined if nobody was contacted. */
export function contactOf(
  { channel, outcome, note, callbackDay, callbackTime, message }: ContactForm,
  { mode, repair, zone }: { mode: ContactMode; repair: CaseSummary; zone: Zone },
): CaseContact | undefined {
  if (!channel || !outcome) return undefined;
  const hasCallback = outcome === 'call_back' && callbackDay && callbackTime;
  return {
    channel,
    outcome,
    note,
    context: contextOf(mode, repair.status),
    phoneUsed: channel === 'call' ? repair.customerPhone : null,
    messageId: message?.channel === channel ? message.id : null,
    callbackAt: hasCallback ? instantAt(callbackDay, callbackTime, zone) : null,
  };
}

function contextOf(mode: ContactMode, status: CaseStatus): CaseContact['context'] {
  if (mode === 'decision' || (mode === 'log' && status === 'inspected')) return 'quote';
  const isReady = status === 'completed' || status === 'ready_for_pickup';
  return mode === 'ready' || isReady ? 'ready' : 'other';
}

export function decisionEntries({ answers }: ContactForm, asked: readonly CaseDevice[]): DecisionEntry[] {
  return answers.flatMap(({ id: itemId, isAccepted = false, price: typed }) => {
    const device = asked.find(({ id }) => id === itemId);
    const price = isAccepted && typeof typed === 'number' ? typed : null;
    if (device && answerTo(device) === isAccepted && price === null) return [];
    return {
      itemId,
      isAccepted,
      price,
      seen: { proposedPrice: device?.proposedPrice, decision: device?.decision },
    };
  });
}

/** The status to which the answers lead. Undefined until every device has one. */
export function statusAfter(
  { answers }: Pick<ContactForm, 'answers'>,
  detail: CaseDetail,
): CaseStatus | undefined {
  if (answers.some(({ isAccepted }) => isAccepted === undefined)) return undefined;
  const isAgreed = devicesOfCurrentCycle(detail).some(
    ({ id, decision }) => decision === 'accepted' && !answers.some((answer) => answer.id === id),
  );
  return statusAfterAnswers(isAgreed || answers.some(({ isAccepted }) => isAccepted));
}

/**
 * Whether a member may save this answer, given the statuses that it can lead to. A single yes decides that the repair
 * goes on.
 */
export function mayAnswer(
  { answers }: Pick<ContactForm, 'answers'>,
  { id, isAccepted }: Pick<DeviceAnswer, 'id' | 'isAccepted'>,
  { detail, moves }: { detail: CaseDetail; moves: CaseMoves },
): boolean {
  const given = answers.map((answer) => (answer.id === id ? { ...answer, isAccepted } : answer));
  const to = isAccepted ? statusAfterAnswers(true) : statusAfter({ answers: given }, detail);
  return to === undefined || moves.allows('inspected', to);
}
