/*
 * Pins down the rules for typed diagnoses: which fields have a problem, which devices must be
 * complete when there are several, what a form starts with, and which devices stay in an open one.
 * The tests need no database. They cast small objects to the detail types, giving them only what
 * the rule at hand needs.
 */
import { expect, it } from 'vitest';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../data/detail/case-device.ts';
import {
  begunDiagnoses,
  checkDiagnosis,
  type DeviceDiagnosis,
  devicesToDiagnose,
  diagnosesToCheck,
  diagnosisOf,
} from './device-diagnosis.ts';

/**
 * A diagnosis without any problem. The cases below change only the fields they are about.
 */
const typed: DeviceDiagnosis = {
  id: 'phone',
  diagnosis: 'Écran cassé',
  notRepairable: false,
  reason: '',
  proposedRepair: '',
  laborPrice: undefined,
  proposedPrice: 250_050,
};

// The two lists name the faulty fields for a member who may set prices and for one who may not.
// For the second, problems with amounts never count. A text of 2,001 characters is too long, and
// “ab” between spaces is too little for a reason. If nothing can be done, even an invalid price
// passes.
it.each<[string, Partial<DeviceDiagnosis>, string[], string[]]>([
  ['a fault with its price', {}, [], []],
  ['no fault', { diagnosis: '  ' }, ['diagnosis'], ['diagnosis']],
  [
    'texts without end',
    { diagnosis: 'x'.repeat(2001), proposedRepair: 'x'.repeat(2001) },
    ['diagnosis', 'proposedRepair'],
    ['diagnosis', 'proposedRepair'],
  ],
  ['no price', { proposedPrice: undefined }, ['proposedPrice'], []],
  [
    'amounts that are none',
    { laborPrice: 'invalid', proposedPrice: 'invalid' },
    ['laborPrice', 'proposedPrice'],
    [],
  ],
  ['nothing to be done, for no reason', { notRepairable: true, reason: ' ab ' }, ['reason'], ['reason']],
  [
    'nothing to be done, whatever was typed as its price',
    { notRepairable: true, reason: 'Oxydé', proposedPrice: 'invalid' },
    [],
    [],
  ],
])('checks %s', (_, change, withPrices, without) => {
  // Reduces the result to the names of the faulty fields, so the wording of a problem can change
  // freely. `toEqual` also compares the order, which is that of the properties in the result.
  const problems = (maySetPrice: boolean) =>
    Object.entries(checkDiagnosis({ ...typed, ...change }, maySetPrice)).flatMap(([field, problem]) =>
      problem ? [field] : [],
    );
  expect(problems(true)).toEqual(withPrices);
  expect(problems(false)).toEqual(without);
});

// With the phone already diagnosed, an untouched tablet is left for later. A typed price of 500 is
// enough to count as begun, so then both are asked for.
it.each<[string, Partial<DeviceDiagnosis>, string]>([
  ['later, once somebody has begun with it', {}, 'phone'],
  ['now, where only its price was typed', { proposedPrice: 500 }, 'phone tablet'],
])('asks for the second device %s', (_, change, expected) => {
  const tablet = { id: 'tablet', decision: 'pending', diagnosis: null, proposedPrice: null } as CaseDevice;
  const second = { ...diagnosisOf(tablet), ...change };
  const begun = begunDiagnoses([typed, second], [tablet]);
  expect(begun.map(({ id }) => id).join(' ')).toBe(expected);
  // A device that is alone is kept even if nothing was typed for it, or an empty form would have
  // nothing to check.
  expect(begunDiagnoses([second], [tablet])).toEqual([second]);
});

it('lets a device wait for its price while another gets one, but not if nobody has typed any', () => {
  const devices = ['phone', 'tablet'].map(
    (id) => ({ id, decision: 'pending', diagnosis: 'Cassé', proposedPrice: null }) as CaseDevice,
  );
  const [phone, tablet] = devices.map(diagnosisOf) as [DeviceDiagnosis, DeviceDiagnosis];
  const priced = { ...phone, proposedPrice: 500 };
  // The phone has its price of 500, so the tablet without one is not checked yet.
  expect(diagnosesToCheck([priced, tablet], devices)).toEqual([priced]);
  // With no price at all, both stay in the check, which can then report what is missing.
  expect(diagnosesToCheck([phone, tablet], devices)).toEqual([phone, tablet]);
});

// Free labour starts the price at 0 and not at undefined, so a required field is already filled. A
// price stored with the device goes first: 300 stays 300.
it('suggests no price for what was promised for free', () => {
  const returned = { id: 'phone', decision: 'pending', proposedPrice: null, laborFree: true } as CaseDevice;
  expect(diagnosisOf(returned)).toMatchObject({ proposedPrice: 0 });
  expect(diagnosisOf({ ...returned, proposedPrice: 300 })).toMatchObject({ proposedPrice: 300 });
});

it('keeps a device before who has begun with it, though its owner answers a colleague', () => {
  // Builds a repair from ids and decisions, with each device in the current cycle 1.
  const repair = (decisions: Record<string, string>) =>
    ({
      summary: { currentCycle: 1 },
      devices: Object.entries(decisions).map(([id, decision]) => ({ id, decision, cycle: 1 })),
    }) as unknown as CaseDetail;
  // The phone was pending when the form opened, so it stays although it is accepted by now. The
  // watch joins because it is pending now. The tablet was already accepted at the start and is
  // left out.
  const opened = repair({ phone: 'pending', tablet: 'accepted' });
  const now = repair({ phone: 'accepted', tablet: 'accepted', watch: 'pending' });
  expect(devicesToDiagnose(now, opened).map(({ id }) => id)).toEqual(['phone', 'watch']);
});
