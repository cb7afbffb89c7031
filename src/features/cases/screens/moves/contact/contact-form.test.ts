/*
 * Checks the rules of the contact form without rendering anything: which fields are demanded in
 * each mode, how an answer fills in the contact, which answers are sent, and where they lead. The
 * cases build on one shared form with a single accepted device and no contact, and override just
 * what they are about. Repairs and devices are cut down to the fields that the rules read, hence
 * the casts.
 */
import { expect, it } from 'vitest';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import type { CaseDetail } from '../../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { movesOf } from '../../../data/workflow/case-moves.ts';
import {
  type ContactForm,
  type ContactMode,
  checkContact,
  type DeviceAnswer,
  decisionEntries,
  emptyContact,
  mayAnswer,
  nextDayAt,
  reachedBy,
  reachedWith,
  statusAfter,
} from './contact-form.ts';
import { contactRequired } from './texts.ts';

/**
 * A yes at the offered price: `price` stays undefined unless a case types another one.
 */
const answered = { id: 'phone', isAccepted: true, price: undefined };
const form: ContactForm = { ...emptyContact([]), answers: [answered] };
const call = { channel: 'call' } as const;

// Each row gives what was typed and the fields that must then report a problem. A note alone
// already makes channel and outcome necessary, since it would be lost without them. A visit counts
// as reached whatever its outcome, so `voicemail` passes there. For `ready` a voicemail is enough,
// but a wrong number is not.
it.each<[string, ContactMode, isRequired: boolean, Partial<ContactForm>, string[]]>([
  ['nothing', 'log', false, {}, ['channel', 'outcome']],
  ['nothing', 'decision', false, {}, []],
  ['a note without its call', 'decision', false, { note: 'Rappelle demain' }, ['channel', 'outcome']],
  ['nothing', 'decision', true, {}, ['channel', 'outcome']],
  ['a call that nobody took', 'decision', true, { ...call, outcome: 'no_answer' }, ['outcome']],
  ['a call that nobody took', 'decision', false, { ...call, outcome: 'no_answer' }, []],
  ['any visit', 'decision', true, { channel: 'visit', outcome: 'voicemail' }, []],
  ['a message on the answering machine', 'ready', true, { ...call, outcome: 'voicemail' }, []],
  ['a wrong number', 'ready', true, { ...call, outcome: 'wrong_number' }, ['outcome']],
  ['a wrong number', 'log', true, { ...call, outcome: 'wrong_number' }, []],
  [
    'a time to call back that is half said',
    'log',
    true,
    { ...call, outcome: 'call_back', callbackDay: '2026-03-01' },
    ['callbackTime'],
  ],
])('takes %s in mode %s, contact required: %s', (_, mode, isRequired, typed, expected) => {
  const problems = checkContact({ ...form, ...typed }, { mode, isRequired });
  // The result also holds keys without a problem, and `answers` is a list even when nothing is
  // wrong, so both are filtered out.
  expect(
    Object.entries(problems).flatMap(([name, value]) => (value && name !== 'answers' ? [name] : [])),
  ).toEqual(expected);
});

it('demands that the customer was reached only where a price is answered', () => {
  const asks = (mode: ContactMode, typed: Partial<ContactForm>) =>
    checkContact({ ...form, ...typed }, { mode, isRequired: true }).outcome;
  expect(asks('decision', { ...call, outcome: 'no_answer' })).toBe(contactRequired);
  // A wrong number is refused here too, but with a text of its own.
  expect(asks('ready', { ...call, outcome: 'wrong_number' })).not.toBe(contactRequired);
  expect(asks('log', call)).toBe(fieldRequired);
});

// Problems are matched to answers by position, so the expected list keeps the order of `answers`.
it('asks for an answer for every device, and for a price to every yes', () => {
  const late = { ...answered, id: 'added later' };
  const answers = [
    answered,
    { ...answered, isAccepted: undefined },
    { ...answered, price: 'invalid' as const },
    late,
    { ...late, price: 0 },
    { ...late, isAccepted: false },
  ];
  // Just the device added later has no price, so a plain yes passes for `phone` and fails for this
  // one.
  const rules = { mode: 'decision', isRequired: false, unpriced: [late.id] } as const;
  const { answers: problems } = checkContact({ ...form, answers }, rules);
  const wrong = expect.anything();
  // In order: a yes at a known price, no answer, an unreadable price, a yes without any price, a
  // yes for 0, and a no, which needs no price. `toEqual` ignores undefined keys, so `{}` stands
  // for no problem.
  expect(problems).toEqual([{}, { isAccepted: wrong }, { price: wrong }, { price: wrong }, {}, {}]);
});

// The first answer is the one just given. In the third row it is a no, but the other device's yes
// keeps the contact at `agreed`. In the last row `call_back` was chosen by hand and is not
// overwritten.
it.each<[string, Partial<ContactForm>, answers: boolean[], object]>([
  ['at the counter', {}, [true], { channel: 'visit', outcome: 'agreed' }],
  ['on the phone, where somebody has called', call, [false], { ...call, outcome: 'refused' }],
  ['who takes one of two repairs', {}, [false, true], { outcome: 'agreed' }],
  [
    'who was reached, before they thought better of it',
    { outcome: 'agreed' },
    [false],
    { outcome: 'refused' },
  ],
  ['as somebody has typed it', { ...call, outcome: 'call_back' }, [true], { outcome: 'call_back' }],
])('notes an answer %s', (_, typed, given, expected) => {
  // The ids must differ, because the other answers are told apart from the new one by id.
  const answers = given.map((isAccepted, index) => ({ ...answered, id: String(index), isAccepted }));
  expect(reachedWith({ ...form, ...typed, answers }, answers[0]!)).toMatchObject(expected);
});

it.each([
  ['18:30', '2026-12-31'],
  ['10:00', '2027-01-01'],
])('calls a customer back at %s on the next such day', (time, day) => {
  // It is 16:00 on the last day of the year: 18:30 is still to come, while 10:00 has passed and
  // falls into the next year.
  expect(nextDayAt(time, Date.parse('2026-12-31T16:00+01:00'))).toBe(day);
});

// The visit itself implied `reached`, so switching to a call drops it. After an SMS it was entered
// separately and stays.
it('takes whoever comes to the shop for reached, but nobody who is called', () => {
  const visit = reachedBy('visit', form);
  expect(visit).toEqual({ channel: 'visit', outcome: 'reached' });
  expect(reachedBy('call', visit)).toEqual({ channel: 'call', outcome: undefined });
  expect(reachedBy('call', { channel: 'sms', outcome: 'reached' })).toMatchObject({ outcome: 'reached' });
});

// A null price means that the customer answered to the price already on the device. `seen` carries
// the proposed price and decision from the time of asking, not the agreed price of 450.
it('sends only new answers, each with the price and the decision that the customer answered to', () => {
  const device = { id: 'phone', decision: 'accepted', proposedPrice: 500, agreedPrice: 450 } as CaseDevice;
  const sent = (decision: CaseDevice['decision'], answer: Partial<DeviceAnswer>) =>
    decisionEntries({ ...form, answers: [{ ...answered, ...answer }] }, [{ ...device, decision }]);
  // Same yes, no new price: nothing to send. A price of 400 or an earlier refusal makes the same
  // yes new.
  expect(sent('accepted', {})).toEqual([]);
  expect(sent('accepted', { price: 400 })).toMatchObject([{ isAccepted: true, price: 400 }]);
  expect(sent('refused', {})).toMatchObject([{ isAccepted: true, price: null }]);
  const seen = { proposedPrice: 500, decision: 'pending' };
  expect(sent('pending', { isAccepted: false })).toEqual([
    { itemId: 'phone', isAccepted: false, price: null, seen },
  ]);
});

// The decision belongs to a device that is not among the answers. If it was accepted before, the
// repair goes on even though the one answer given is a no.
it.each([
  ['one of two accepted', [true, false], 'pending', 'quote_accepted'],
  ['all refused', [false, false], 'pending', 'quote_refused'],
  ['all refused beside one that was agreed on before', [false], 'accepted', 'quote_accepted'],
  ['nothing left to ask', [], 'not_repairable', 'quote_refused'],
  ['one answer missing', [true, undefined], 'pending', undefined],
] as const)('leads on from %s', (_, given, decision, status) => {
  // The device has no id, so it matches none of the answers, and its cycle equals the current one
  // so that it is counted.
  const detail = { summary: { currentCycle: 1 }, devices: [{ cycle: 1, decision }] } as unknown as CaseDetail;
  const answers = given.map((isAccepted) => ({ ...answered, isAccepted }));
  expect(statusAfter({ ...form, answers }, detail)).toBe(status);
});

// The answer being tried replaces the first of `given`. A yes settles the status at once, so it is
// refused to whoever may lead to `quote_refused` alone. A no leads nowhere while another answer is
// missing, and is then allowed; after a second no it would lead to `quote_refused`.
it.each([
  ['a yes', ['quote_accepted'], [undefined], [true]],
  ['a no', ['quote_refused'], [undefined], [false]],
  ['either', ['quote_accepted', 'quote_refused'], [undefined], [true, false]],
  ['a no beside a yes', ['quote_accepted'], [undefined, true], [true, false]],
  ['no second no', ['quote_accepted'], [undefined, false], [true]],
  ['no first yes', ['quote_refused'], [undefined, undefined], [false]],
])('takes %s from who may lead to %j', (_, targets, given, expected) => {
  // Without devices, no earlier agreement can tip the result, and the answers alone decide.
  const detail = { summary: { currentCycle: 1 }, devices: [] } as unknown as CaseDetail;
  const answers = given.map((isAccepted, index) => ({ ...answered, id: String(index), isAccepted }));
  const member = { detail, moves: movesOf(new Set(['cases.change_status']), targets) };
  const offered = [true, false].filter((isAccepted) =>
    mayAnswer({ answers }, { id: '0', isAccepted }, member),
  );
  expect(offered).toEqual(expected);
});
