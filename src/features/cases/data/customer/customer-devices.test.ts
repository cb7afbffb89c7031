import { expect, it } from 'vitest';
import { type BroughtDevice, groupCustomerDevices } from './customer-devices.ts';

const brought = (caseId: string, change: Partial<BroughtDevice>): BroughtDevice => ({
  caseId,
  cycle: 1,
  brand: null,
  model: null,
  serialImei: null,
  reference: caseId,
  status: 'delivered',
  receivedAt: 1,
  ...change,
});

it('knows a device again by its serial number, or else by what it is', () => {
  const devices = groupCustomerDevices([
    brought('d', { brand: 'Sony', model: 'XZ' }),
    brought('c', { serialImei: ' 35-68 ab ', brand: 'Samsung' }),
    brought('c', { serialImei: '3568AB' }),
    brought('b', { serialImei: '3568.ab', brand: 'Samsumg' }),
    brought('a', { serialImei: ' - ', brand: 'sony ', model: 'xz' }),
  ]);
  expect(
    devices.map(({ serial, brand, visits }) => [serial, brand, visits.map(({ caseId }) => caseId)]),
  ).toEqual([
    ['35-68 ab', 'Samsung', ['c', 'b']],
    [undefined, 'Sony', ['d', 'a']],
  ]);
});
