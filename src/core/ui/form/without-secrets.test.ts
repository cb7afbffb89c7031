/*
 * Checks that values at secret paths become empty strings while everything else stays.
 */
import { expect, it } from 'vitest';
import { withoutSecrets } from './without-secrets.ts';

it('leaves out what was typed into fields for secrets, in lines too', () => {
  const devices = [{ brand: 'Nokia', code: '2580' }, { brand: 'Sony' }];
  // There is no sixth device, so its path must add nothing.
  const secrets = new Set(['password', 'devices.0.code', 'devices.5.code']);
  expect(withoutSecrets({ phone: '0550', password: 'azerty', devices }, secrets)).toEqual({
    phone: '0550',
    password: '',
    devices: [{ brand: 'Nokia', code: '' }, { brand: 'Sony' }],
  });
});
